import { escpos } from '../common/escpos'
import type { DocketTag, PrinterTrouble, SlipOutcome, SlipWaits } from '../common/hostCalls'
import { determineConnectionType } from '../common/printerAddress'
import { crashReporter } from '../platform/crashReporter'
import { handDocketToHost, handToHost, outcomeOf } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { encodeMarkup, type PaperFormat } from './escpos/encodeMarkup'
import { printPicture } from './escpos/picture'
import { getPrinterWidth, type PaperWidth, type PrintUserDetails } from './markupTags'
import { formatOf } from './paperFormat'
import { pictureOf } from './pictures'
import type { PrintRequest } from './printRequest'
import type { PrintBody } from './renderRecord'

/** One rendered slip on its way to one printer. */
export interface PrintJob extends PrintBody {
  /** The same slip keeps its id, so that it prints once however often it is handed over. */
  id: string
  printing_id: string
  /** Address of the partner's banner that follows the slip; empty without one. */
  boostImgPath: string
  p_width?: PaperWidth
  /** Set on a slip that waits for its printer. */
  docket?: DocketTag
}

const feedLine = escpos.feedDots(30)

/** The host sees dockets through. */
const isInGoodHands: SlipOutcome = { printed: true }

/**
 * Of all dockets of this device. The kitchen must read of a dish before it reads that the dish is off, whichever picture
 * takes longer.
 */
let lastDocket: Promise<unknown> = Promise.resolve()

/**
 * Gives the jobs to the host in their order, without waiting for one to be printed before the next. Returns an outcome
 * for each: a docket's once the host has it.
 */
export function POSPrinterCommand(
  jobs: readonly PrintJob[],
  { until, isCalledOff, isTold }: PrintRequest,
  user: PrintUserDetails | null,
  onWait: (trouble: PrinterTrouble) => void,
): Promise<SlipOutcome>[] {
  let lastSlip: Promise<unknown> = Promise.resolve()
  return jobs.map(async (job): Promise<SlipOutcome> => {
    const { id, ip: address, docket } = job
    const encoding = (docket ? lastDocket : lastSlip).then(async () => ({
      id,
      address,
      bytes: await bytesOf(job, user),
    }))
    const handing = encoding.then((slip) =>
      docket ? handDocketToHost({ ...slip, docket, until, isTold, isCalledOff }) : handToHost(slip),
    )
    if (docket) lastDocket = encoding.catch(() => {})
    else lastSlip = handing.catch(() => {})
    try {
      const state = await handing
      const outcome = outcomeOf(id, state, onWait)
      return docket?.source && !isRefused(state) ? isInGoodHands : await outcome
    } catch (error) {
      reportFailure('POS printer command', error)
      return { printed: false, trouble: 'fault' }
    }
  })
}

const isRefused = (state: SlipOutcome | SlipWaits) => 'trouble' in state && state.trouble === 'host'

async function bytesOf(job: PrintJob, user: PrintUserDetails | null): Promise<number[]> {
  const isBluetooth = determineConnectionType(job.ip) === 'bluetooth'
  const paper = formatOf(job.p_width || getPrinterWidth(user), job.isThaiPrintEnabled)
  if (job.actionType === 'dkick_type1') reportKick(job.ip)
  return [
    escpos.initialize,
    job.path ? await logoBytes(job, isBluetooth, paper) : [],
    job.printDesign
      ? [...encodeMarkup(job.printDesign, paper), ...(await footBytes(job, isBluetooth, paper)), ...escpos.cut]
      : [],
  ].flat()
}

/** Every opening of a drawer is reported to the developers. */
export function reportKick(address: string): void {
  const kind = determineConnectionType(address) === 'bluetooth' ? 'BLE' : 'WIFI'
  crashReporter.capture(`Draw kick triggered with (${kind}) : ${address}`)
}

async function logoBytes({ path, title }: PrintJob, isBluetooth: boolean, paper: PaperFormat): Promise<number[]> {
  return [
    title ? encodeMarkup(title, { ...paper, thai: false }) : [],
    isBluetooth ? [...feedLine, ...feedLine] : [],
    await pictureBytes(path),
    escpos.feedDots(12),
  ].flat()
}

/** The partner's banner and the code to pay with. If one can't be made, the slip is printed without it. */
async function footBytes(job: PrintJob, isBluetooth: boolean, paper: PaperFormat): Promise<number[]> {
  const { boostImgPath, printPaymentQR } = job
  const banner = boostImgPath ? await pictureBytes(boostImgPath) : []
  const afterBanner = banner.length > 0 && !isBluetooth && !printPaymentQR ? [...feedLine, ...feedLine] : []
  try {
    const code = printPaymentQR ? [...feedLine, ...encodeMarkup(printPaymentQR, paper), ...feedLine, ...feedLine] : []
    return [...banner, ...afterBanner, ...code]
  } catch (error) {
    reportFailure('The code to pay with', error)
    return banner
  }
}

/** Without the picture the slip is printed all the same. */
async function pictureBytes(address: string): Promise<number[]> {
  const picture = await pictureOf(address)
  return picture ? [...escpos.align('center'), ...printPicture(picture), ...escpos.align('left')] : []
}
