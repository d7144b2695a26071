import { escpos } from '../common/escpos'
import type { SlipOutcome } from '../common/hostCalls'
import { PrintConstants } from '../common/printConstants'
import { determineConnectionType } from '../common/printerAddress'
import { printBytes } from '../platform/printer'
import { reportKick, type PrintJob } from './driver'
import { encodeMarkup } from './escpos/encodeMarkup'
import { plainText } from './escpos/markup'
import { formatOf } from './paperFormat'

/** Prints a text that may be empty, and opens the drawer of a Bluetooth printer: for tests and kicks. */
export async function printerConnectionStatus({
  ip,
  printDesign,
  actionType,
}: Pick<PrintJob, 'ip' | 'printDesign' | 'actionType'>): Promise<SlipOutcome> {
  const isBluetooth = determineConnectionType(ip) === 'bluetooth'
  const kicks = actionType === 'dkick_type1'
  if (kicks) reportKick(ip)
  const text = printDesign.trim()
    ? [...encodeMarkup(printDesign, formatOf(PrintConstants.k_p_width_72MM, false)), ...escpos.cut]
    : []
  const kick = kicks && isBluetooth ? escpos.kickDrawer : []
  if (text.length + kick.length === 0) return { printed: true }
  return printBytes(ip, [...escpos.initialize, ...text, ...kick])
}

const rule = `  ${'-'.repeat(42)}`
const thanks = 'Thank you for using Corvana !!'

/** What a test of a printer or of its drawer prints. */
export function getDefaultText(address: string, text: string | undefined, isDrawerTest: boolean): string {
  const lines = isDrawerTest
    ? [
        '',
        '        {H3} {C} Android Test Print  ',
        rule,
        '  [] Operation :',
        '    - Cash Drawer Testing',
        rule,
        '  [] IP :',
        `      - ${address}`,
        rule,
        '  [] Text :',
        `      - ${thanks}`,
        '  ',
      ]
    : [
        '',
        '        {H3} {R} Android Test Print  ',
        rule,
        '  [] IP :',
        `      - ${address}`,
        rule,
        '  [] Text :',
        `      - ${plainText(text || thanks)}`,
        rule,
        '  [] Connection Status :',
        '      - Good',
        '  ',
      ]
  return lines.join('\n')
}
