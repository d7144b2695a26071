import { AppConstants } from '../common/appConstants'
import { getBitWiseBoolean } from '../common/restaurantSettings'
import { string } from '../i18n'
import { apisRequest } from '../net'
import { checkPrinterConnection } from '../platform/checkPrinterConnection'
import { showToast } from '../platform/toast'
import { handOver, handOverKick } from '../print/handOver'
import type { OldRecord } from '../print/oldReceipts'
import { PrintConfig, type AnyRecord, type PrintOutcome } from '../print/printConfig'
import { PrintQueue } from '../print/printQueue'
import { printingIdOf, type PrintRequest } from '../print/printRequest'
import { reportMissingFormat } from '../print/reportMissingFormat'
import { slipBits } from '../print/startPrinting'
import type { PrintDataRecord } from '../slips/printRecord'
import type { AppStore } from '../store'
import { sessionSettings, textOf, type BridgeMessage, type HostedPage } from './hostedPage'

/** Slips that the page has composed itself, or fetched as a print event. */
export function printPageSlips(page: HostedPage, message: BridgeMessage): void {
  const records = message.print_data
  if (!Array.isArray(records)) return
  if (getReceiptFormatType(page.store) === 0) void loadData(page.store, records, message)
  else void getNestApisResponse(page.store, records, message, true)
}

export async function printBill(page: HostedPage, message: BridgeMessage): Promise<void> {
  await (getReceiptFormatType(page.store) === 0 ? getBillDetails : getPrintingResponse)(page, message)
}

async function getPrintingResponse(page: HostedPage, message: BridgeMessage): Promise<void> {
  const slips = await fetchSlips<AnyRecord[] | NoSlips>(AppConstants.n_bill_receipts, message)
  if (Array.isArray(slips)) return void getNestApisResponse(page.store, slips, message)
  const isEmptyResult = slips?.status === 0 && slips.data?.length === 0
  if (page.host.name === 'WebViewScreenOnline' && isEmptyResult && slips.message) showToast(slips.message)
}

interface NoSlips {
  status?: number
  data?: unknown[]
  message?: string
}

async function getBillDetails(page: HostedPage, message: BridgeMessage): Promise<void> {
  const form = new FormData()
  for (const [name, value] of Object.entries(message)) form.append(name, String(value))
  const { data: reply } = await whilePrinting(page, apisRequest<{ data: AnyRecord[] }>(AppConstants.billDetails, form))
  if (Number(reply.status) === 1 && Array.isArray(reply.data)) await loadData(page.store, reply.data, message)
}

export async function getEODReport(page: HostedPage, message: BridgeMessage): Promise<void> {
  const { store, host } = page
  const report = await whilePrinting(page, fetchSlips<OldRecord>(AppConstants.eodReportPrint, message))
  if (!report?.printerName || !(await isReachable(report.printerName))) return
  const isOldDesign = host.settings(store.getState()).global?.print_eod_old_design === 1
  await loadData(store, [report], { ...message, EODPrintFormat: isOldDesign ? AppConstants.kOLD : AppConstants.kNEW })
}

/** The message's action is the entry's kind; the restaurant says which kinds leave a slip. */
export function printCashEntry(page: HostedPage, message: BridgeMessage): Promise<void> {
  const printReceipt = checkIsPrintEnable(page.store, message.action) ? 1 : 0
  return getCashInOutReceiptData(page, { ...message, printReceipt })
}

const checkIsPrintEnable = (store: AppStore, kind: string | undefined) =>
  getBitWiseBoolean(Number(sessionSettings(store.getState()).print?.cash_drawer), slipBits.get(kind))

export async function getCashInOutReceiptData(page: HostedPage, message: BridgeMessage): Promise<void> {
  const request = { ...message, new_format: 1 }
  const slips = await whilePrinting(page, fetchSlips<AnyRecord[] | OldRecord>(AppConstants.cashInOut, request))
  if (Array.isArray(slips)) await getNestApisResponse(page.store, slips, request)
  else if (slips) await loadData(page.store, [slips], request)
}

export async function kickDrawer({ store }: HostedPage, { dkick_code, printerName }: BridgeMessage): Promise<void> {
  if (typeof dkick_code !== 'string' && !Array.isArray(dkick_code)) return
  const kick = { dkick_code: String(dkick_code), printerName: textOf(printerName) }
  await (PrintQueue.getInstance().isEnabled ? handOverKick(store, kick) : PrintConfig.OpenCashDrawer(kick, false))
}

export async function fetchDataToPrintTestReceiptsIfPrinterConnected(page: HostedPage, message: BridgeMessage) {
  const address = textOf(message.printer_ip)
  if (address && !(await isReachable(address))) return
  const slips = await fetchSlips<AnyRecord[]>(AppConstants.n_test_print_receipts_on_ipchange, message)
  if (Array.isArray(slips)) void getNestApisResponse(page.store, slips, message)
}

export async function getDynamicQRAPI(_: HostedPage, message: BridgeMessage): Promise<void> {
  const code = await fetchSlips<PrintDataRecord>(AppConstants.dynamicQrUrl, message)
  if (code) await PrintConfig.DynamicQRCode(message, code)
}

/** 0 for the old receipt objects, 1 for version-2 print records. */
export function getReceiptFormatType(store: AppStore): 0 | 1 {
  const { print } = sessionSettings(store.getState())
  reportMissingFormat(print)
  return print?.response_format === 0 ? 0 : 1
}

/** Prints objects of the old format. The print step fetches the logo, and prints without one that it can't get. */
export function loadData(
  store: AppStore,
  records: readonly AnyRecord[],
  context: BridgeMessage,
): Promise<PrintOutcome> {
  const { printConnectionType, loggedInUser_Details } = store.getState().user
  const logo = (records as OldRecord[]).find((record) => record.logo)?.logo ?? ''
  return PrintConfig.OldReceiptFormat(records, requestOf(context), logo, printConnectionType, loggedInUser_Details)
}

/** Prints version-2 records, through the queue when it is on. */
export function getNestApisResponse(store: AppStore, records: AnyRecord[], context: BridgeMessage, send_resp = false) {
  return handOver(store, records, requestOf(context), { send_resp })
}

const requestOf = (message: BridgeMessage): PrintRequest => ({
  ...message,
  printing_id: printingIdOf(message.printing_id) || undefined,
})

/** Nothing when the server refuses or fails, which has had its toast. */
async function fetchSlips<Slips>(address: string, request: object): Promise<Slips | undefined> {
  const { data: reply } = await apisRequest<{ data: Slips }>(address, request)
  return Number(reply.statusCode) === 200 ? reply.data : undefined
}

function whilePrinting<Result>({ show }: HostedPage, work: Promise<Result>): Promise<Result> {
  show({ isPrinting: true })
  return work.finally(() => show({ isPrinting: false }))
}

/** Says so when it is not. */
async function isReachable(address: string): Promise<boolean> {
  if (await checkPrinterConnection(address)) return true
  showToast(string('printerAway', { name: address }))
  return false
}
