import { escpos } from '../common/escpos'
import type { DocketTag, PrinterTrouble, SlipOutcome } from '../common/hostCalls'
import { determineConnectionType } from '../common/printerAddress'
import { crashReporter } from '../platform/crashReporter'
import { handToHost, outcomeOf, unanswered } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { encodeMarkup, type PaperFormat } from './escpos/encodeMarkup'
import { printPicture } from './escpos/picture'
import { getPrinterWidth, type PaperWidth, type PrintUserDetails } from './markupTags'
import { formatOf } from './paperFormat'
import { pictureOf } from './pictures'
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

/**
 * Gives the jobs to the host in their order, without waiting for one to be printed before the next. Returns an outcome
 * for each, and calls `onTaken` once the host has said that it has them all.
 */
export function POSPrinterCommand(
  jobs: readonly PrintJob[],
  user: PrintUserDetails | null,
  onWait: (trouble: PrinterTrouble) => void,
  onTaken = () => {},
): Promise<SlipOutcome>[] {
  let handedOver: Promise<unknown> = Promise.resolve()
  let isTaken = true
  const outcomes = jobs.map(async (job): Promise<SlipOutcome> => {
    const { id, ip: address, docket } = job
    const handing = handedOver.then(async () => handToHost({ id, address, docket, bytes: await bytesOf(job, user) }))
    handedOver = handing.catch(() => {})
    try {
      const answer = await handing
      isTaken &&= answer !== null
      return await outcomeOf(id, answer ?? unanswered, onWait)
    } catch (error) {
      reportFailure('POS printer command', error)
      return { printed: false, trouble: 'fault' }
    }
  })
  void handedOver.then(() => isTaken && onTaken())
  return outcomes
}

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
