import type { PrinterTrouble } from '../common/hostCalls'
import { string } from '../i18n'
import { showNotice } from '../platform/notice'
import { showToast } from '../platform/toast'

const texts = {
  away: 'printerAway',
  paper: 'printerPaperOut',
  cover: 'printerCoverOpen',
  fault: 'printerFault',
  address: 'printerAddressWrong',
  host: 'printerHostAway',
} as const satisfies Record<PrinterTrouble, string>

export const troubleText = (name: string, trouble: PrinterTrouble): string => string(texts[trouble], { name })

export const tellTrouble = (name: string, trouble: PrinterTrouble): void => showToast(troubleText(name, trouble))

/** Nobody cooks what the kitchen hasn't heard of, so this stays until somebody has dealt with it. */
export function tellLostDocket(order: string, counter: string, cause: string, printAgain: () => void): void {
  showNotice(string('docketNotPrinted', { order, counter }), cause, [
    { text: string('printNotNeeded') },
    { text: string('printAgain'), onPress: printAgain },
  ])
}
