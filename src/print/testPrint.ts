/*
 * Sends a short text to a printer at once and composes the default text for such tests. The text
 * is markup, so its tags take effect when it is encoded, always for 72 mm paper. A drawer kick is
 * reported before the text is looked at.
 */
import { escpos } from '../common/escpos'
import type { SlipOutcome } from '../common/hostCalls'
import { PrintConstants } from '../common/printConstants'
import { printBytes } from '../platform/printer'
import { reportKick, type PrintJob } from './driver'
import { encodeMarkup } from './escpos/encodeMarkup'
import { plainText } from './escpos/markup'
import { formatOf } from './paperFormat'

/** Prints a text that may be empty: for tests, and for drawers that were opened just before. */
export async function printerConnectionStatus({
  ip,
  printDesign,
  actionType,
}: Pick<PrintJob, 'ip' | 'printDesign' | 'actionType'>): Promise<SlipOutcome> {
  // Must precede the check for blank text, or a kick without text would go unreported.
  if (actionType === 'dkick_type1') reportKick(ip)
  // Blanks and line breaks alone count as empty: no bytes are sent and no paper is cut, yet the
  // outcome is printed.
  if (!printDesign.trim()) return { printed: true }
  const text = encodeMarkup(printDesign, formatOf(PrintConstants.k_p_width_72MM, false))
  return printBytes(ip, [...escpos.initialize, ...text, ...escpos.cut], true)
}

const rule = `  ${'-'.repeat(42)}`
const thanks = 'Thank you for using Corvana !!'

/** What a test of a printer or of its drawer prints. */
export function getDefaultText(address: string, text: string | undefined, isDrawerTest: boolean): string {
  // A drawer test ignores `text`. Otherwise an empty text, like a missing one, falls back to the
  // thanks.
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
