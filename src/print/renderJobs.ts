import { BridgeActions } from '../common/bridgeActions'
import type { DocketTag } from '../common/hostCalls'
import { PrintConstants } from '../common/printConstants'
import { newUuid } from '../common/randomText'
import { reportFailure } from '../platform/reportFailure'
import type { PrintDataRecord } from '../slips/printRecord'
import type { PrintJob } from './driver'
import { plainText } from './escpos/markup'
import { getPrintWidthFromPrintDict, getPrinterWidth, type PrintUserDetails } from './markupTags'
import { isTableTransfer, ReceiptFormat, type OldRecord } from './oldReceipts'
import type { PrintRequest } from './printRequest'
import { GlobalPrintingConfig } from './renderRecord'

/** Slips come as print records or, from restaurants with the old print format, as records with a fixed layout. */
export type AnyRecord = PrintDataRecord | OldRecord

export function isVersion2(record: AnyRecord): record is PrintDataRecord {
  const { ptr_name, data } = record as PrintDataRecord
  return ptr_name !== undefined || Array.isArray(data)
}

export const addressOf = (record: AnyRecord): string =>
  (isVersion2(record) ? record.ptr_name : record.printerName) ?? ''

/** Of the old slips that tell of a table change only the first prints. */
export function slipsToPrint(records: readonly AnyRecord[], request: PrintRequest): AnyRecord[] {
  const transfers = records.filter((record) => !isVersion2(record) && isTableTransfer(record, request))
  return records.filter((record) => !transfers.includes(record) || record === transfers[0])
}

/** A record that can't be laid out is reported and left out; the others print. */
export function renderJobs(
  slips: readonly AnyRecord[],
  request: PrintRequest,
  user: PrintUserDetails | null,
  logoPath: string,
): PrintJob[] {
  return slips.flatMap((record, index): PrintJob | [] => {
    try {
      const body = isVersion2(record)
        ? versionTwoBody(record, request, user)
        : getFormatData(record, request, user, logoPath)
      return {
        ...body,
        docket: record.docket ?? docketOfServer(record, request),
        id: record.slip_id ?? slipId(request, index),
        printDesign: body.printDesign && `${headlineOf(record)}${body.printDesign}  \n  \n`,
        printing_id: request.printing_id ?? '',
      }
    } catch (error) {
      reportFailure('Slip left out', error)
      return []
    }
  })
}

/** Dockets and labels. */
export const isForKitchen = ({ type }: AnyRecord): boolean => type === 'counter' || type === 'sticker_printer'

/**
 * The server hands a docket out until it is on paper, also to devices that know nothing of its order. The host knows it
 * again: it prints once, and says so if some of it may have been printed before.
 */
function docketOfServer(record: AnyRecord, request: PrintRequest): DocketTag | undefined {
  if (!eventOf(request) || !isForKitchen(record)) return undefined
  const { ptr_id = '', dishes } = record
  const names = { order: '', counter: '', device: '' }
  const print = printOfServer(request)
  return { orderId: request.order_id ?? '', ...print, isByHand: false, printsAt: ptr_id, dishes, ...names }
}

/**
 * All that the server has to print of a round is one print, though it hands each slip out by itself. Staff may have
 * printed the round by hand meanwhile.
 */
export const printOfServer = ({ order_id, itr }: Pick<PrintRequest, 'order_id' | 'itr'>) => ({
  printId: `${order_id}/${itr ?? 1}`,
  isAskedFor: true,
})

/** On a label it must leave room for the dish. */
function headlineOf({ headline, type }: AnyRecord): string {
  if (!headline) return ''
  const size = type === 'sticker_printer' ? '' : '{H3}'
  return headline
    .split('\n')
    .map((line) => `{B}{C}${size}${plainText(line)}\n`)
    .join('')
}

type JobBody = Omit<PrintJob, 'id' | 'printing_id'>

/** The id by which the host knows a slip and prints it once. */
function slipId(request: PrintRequest, index: number): string {
  const event = eventOf(request)
  return event ? `${event}/${index}` : newUuid()
}

/** A server event is the same through every attempt on every device; a repeat by hand is a new slip. */
const eventOf = ({ printing_id, is_printed_manually, isOwed }: PrintRequest) =>
  isOwed || !is_printed_manually ? printing_id : undefined

function versionTwoBody(record: PrintDataRecord, request: PrintRequest, user: PrintUserDetails | null): JobBody {
  return {
    ...GlobalPrintingConfig(record, request, user, valueOfRow(record, PrintConstants.kimg)),
    boostImgPath: valueOfRow(record, PrintConstants.BOOST_KEY),
    p_width: getPrintWidthFromPrintDict(record, user),
  }
}

function valueOfRow(record: PrintDataRecord, key: string): string {
  const value = record.data?.find((row) => row.key === key)?.value
  return typeof value === 'string' ? value.trim() : ''
}

function getFormatData(
  record: OldRecord,
  request: PrintRequest,
  user: PrintUserDetails | null,
  logoPath: string,
): JobBody {
  const isCashEntry = ['cash-in', 'cash-out', 'drawer-kick'].includes(record.type ?? '')
  const isCashSlip = isCashEntry || request.action === BridgeActions.k_cashier_report_print
  const kind = isCashSlip ? PrintConstants.kCashPrinting : (record.type ?? '')
  const p_width = getPrinterWidth(user)
  const { actionType, ...body } = ReceiptFormat(record, kind, request, user, logoPath || (record.logo ?? ''), p_width)
  return {
    ...body,
    actionType: actionType === 'dkick_type1' ? actionType : '',
    ip: record.printerName ?? '',
    isThaiPrintEnabled: false,
    printPaymentQR: '',
    boostImgPath: '',
    p_width,
  }
}
