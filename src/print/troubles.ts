import type { PrinterTrouble } from '../common/hostCalls'
import { string } from '../i18n'
import { showToast } from '../platform/toast'

const texts = {
  away: 'printerAway',
  paper: 'printerPaperOut',
  cover: 'printerCoverOpen',
  fault: 'printerFault',
  address: 'printerAddressWrong',
  host: 'printerHostAway',
  late: 'printedTooLate',
} as const satisfies Record<PrinterTrouble, string>

export const troubleText = (name: string, trouble: PrinterTrouble): string => string(texts[trouble], { name })

export const tellTrouble = (name: string, trouble: PrinterTrouble): void => showToast(troubleText(name, trouble))

/** The host reports what a slip waits for at every question, but staff hear of it once. */
export function tellingOnce(name: string): (trouble: PrinterTrouble) => void {
  let isTold = false
  return (trouble) => {
    if (!isTold) tellTrouble(name, trouble)
    isTold = true
  }
}
