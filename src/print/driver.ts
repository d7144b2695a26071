import { log } from '../common/log'
import { determineConnectionType } from '../common/printerAddress'
import { drawLetters } from '../platform/canvas'
import { crashReporter } from '../platform/crashReporter'
import { printBytes } from '../platform/printer'
import type { PrintDataRecord } from '../slips/printRecord'
import { placeLetters } from './escpos/columns'
import { escpos } from './escpos/commands'
import { DOTS_PER_COLUMN, encodeMarkup, type PaperFormat } from './escpos/encodeMarkup'
import { plainText } from './escpos/markup'
import { printPicture } from './escpos/picture'
import { getPrinterWidth, PAPER_58, PAPER_80, setFontType, setItemFont, setTextAlignment } from './markupTags'
import type { PaperWidth, PrintUserDetails } from './markupTags'
import { pictureOf } from './pictures'
import type { PrintRequest } from './printRequest'
import { qrSizeFor, type PrintBody } from './renderRecord'

/** One rendered slip on its way to one printer. */
export interface PrintJob extends PrintBody {
  /** The same slip keeps its id, so that it prints once however often it is handed over. */
  id: string
  printing_id: string
  p_width?: PaperWidth
}

const FEED_DOTS = 30
const ROW_HEIGHT = 24
const twoFeedLines = [...escpos.feedDots(FEED_DOTS), ...escpos.feedDots(FEED_DOTS)]

/** Prints the jobs, side by side where their printers differ; gives one result a job, in their order. */
export async function POSPrinterCommand(
  jobs: readonly PrintJob[],
  request: PrintRequest,
  user: PrintUserDetails | null,
  bannerPath = '',
): Promise<PrintRequest[]> {
  return Promise.all(
    jobs.map(async (job): Promise<PrintRequest> => {
      try {
        await printBytes(job.id, job.ip, await bytesOf(job, user, bannerPath))
        return { ...request, printer_status: 1, error: '' }
      } catch (error) {
        report('POS printer Command Line no 114', error)
        return { ...request, printer_status: 0, error }
      }
    }),
  )
}

async function bytesOf(job: PrintJob, user: PrintUserDetails | null, bannerPath: string): Promise<number[]> {
  const isBluetooth = determineConnectionType(job.ip) === 'bluetooth'
  const paper = formatOf(job.p_width || getPrinterWidth(user), job.isThaiPrintEnabled)
  const bytes: number[] = [...escpos.initialize]
  if (job.path) {
    if (job.title) bytes.push(...encodeMarkup(job.title, { ...paper, thai: false }))
    if (isBluetooth) bytes.push(...twoFeedLines)
    bytes.push(...(await pictureBytes(job.path)))
  }
  if (job.printDesign) {
    bytes.push(...encodeMarkup(job.printDesign, paper))
    if (bannerPath) {
      bytes.push(...(await pictureBytes(bannerPath)))
      if (!isBluetooth && !job.printPaymentQR) bytes.push(...twoFeedLines)
    }
    if (job.printPaymentQR) {
      bytes.push(...escpos.feedDots(FEED_DOTS), ...encodeMarkup(job.printPaymentQR, paper), ...twoFeedLines)
    }
    bytes.push(...escpos.cut)
  }
  if (job.actionType === 'dkick_type1') {
    crashReporter.capture(
      isBluetooth
        ? `Line no 115  Draw kick triggered with (BLE) PRINT : ${job.ip}`
        : `Line no 118 Draw kick triggered with (WIFI) PRINT : ${job.ip}`,
    )
    if (isBluetooth) bytes.push(...escpos.kickDrawer)
  }
  return bytes
}

/** A picture that can't be had never holds up the slip. */
async function pictureBytes(address: string): Promise<number[]> {
  const picture = await pictureOf(address)
  return picture ? [...escpos.align('center'), ...printPicture(picture), ...escpos.align('left')] : []
}

function formatOf(paperWidth: PaperWidth, thai: boolean): PaperFormat {
  return {
    columns: Number(paperWidth) === PAPER_58 ? 32 : 48,
    thai,
    drawText(text, { width, height, bold, underline }) {
      const letters = placeLetters(text)
      const dots = DOTS_PER_COLUMN * width
      const boxes = letters.map(({ letter, column, columns }) => ({ letter, x: column * dots, width: columns * dots }))
      const { x, width: lastWidth } = boxes.at(-1)!
      const rowHeight = ROW_HEIGHT * height + 6
      return drawLetters(boxes, x + lastWidth, { rowHeight, letterHeight: ROW_HEIGHT * height, stretch: width / height, bold, underline })
    },
  }
}

/** Opens the drawer that hangs on a printer. */
export function kickCashDrawer(address: string): Promise<void> {
  return printBytes(crypto.randomUUID(), address, escpos.kickDrawer)
}

/** Prints a text at once or, with an empty one, only opens the drawer of a Bluetooth printer: for tests and kicks. */
export async function printerConnectionStatus({ ip, printDesign, actionType }: Pick<PrintJob, 'ip' | 'printDesign' | 'actionType'>) {
  const isBluetooth = determineConnectionType(ip) === 'bluetooth'
  const text = printDesign.trim() ? [...encodeMarkup(printDesign, formatOf(PAPER_80, false)), ...escpos.cut] : []
  const kick = isBluetooth && actionType === 'dkick_type1' ? escpos.kickDrawer : []
  if (text.length + kick.length === 0) return
  try {
    await printBytes(crypto.randomUUID(), ip, [...escpos.initialize, ...text, ...kick])
  } catch (error) {
    log(`Printer ${ip}`, error)
  }
}

/** Prints the code with which guests order from their table. */
export async function printQRCode(record: PrintDataRecord): Promise<void> {
  const address = record.ptr_name ?? ''
  const isNetworkPrinter = determineConnectionType(address) === 'network'
  const lines = (record.data ?? []).map(({ key, value = '', fs, ft, fa }) => {
    const cell = Array.isArray(value) ? value[0] : { name: value, qrsize: undefined }
    if (key === 'qrString') return { isFirst: true, text: `{C}{QR[${cell.name}:${qrSizeFor(cell.qrsize, isNetworkPrinter)}]}\n` }
    const style = setFontType(ft) + setTextAlignment(fa)
    if (key === 'heading') return { isFirst: true, text: `${isNetworkPrinter ? '{H1}' : '{H2}'}${style}${plainText(cell.name)}\n` }
    return { isFirst: false, text: `${setItemFont(fs)}${style}${plainText(cell.name)} \n \n` }
  })
  // The texts below the code keep their order; heading and code come first wherever they stand in the record.
  const markup = [...lines.filter(({ isFirst }) => isFirst), ...lines.filter(({ isFirst }) => !isFirst)]
  try {
    const paper = formatOf(record.p_width || PAPER_80, false)
    const bytes = encodeMarkup(`${markup.map(({ text }) => text).join('')} \n \n`, paper)
    await printBytes(crypto.randomUUID(), address, [...escpos.initialize, ...bytes, ...escpos.cut])
  } catch (error) {
    log(`Table code on ${address}`, error)
  }
}

const rule = `  ${'-'.repeat(42)}`
const thanks = 'Thank you for using Corvana !!'

/** What a test of a printer or of its drawer prints. */
export function getDefaultText(address: string, text: string | undefined, isDrawerTest: boolean): string {
  const lines = isDrawerTest
    ? ['', '        {H3} {C} Android Test Print  ', rule, '  [] Operation :', '    - Cash Drawer Testing', rule,
       '  [] IP :', `      - ${address}`, rule, '  [] Text :', `      - ${thanks}`, '  ']
    : ['', '        {H3} {R} Android Test Print  ', rule, '  [] IP :', `      - ${address}`, rule,
       '  [] Text :', `      - ${plainText(text || thanks)}`, rule, '  [] Connection Status :', '      - Good', '  ']
  return lines.join('\n')
}

function report(message: string, error: unknown): void {
  log(message, error)
  crashReporter.capture(error)
}
