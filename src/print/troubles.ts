import type { PrinterTrouble, SlipOutcome } from '../common/hostCalls'
import { string } from '../i18n'
import { showToast } from '../platform/toast'

const texts = {
  away: 'printerAway',
  paper: 'printerPaperOut',
  cover: 'printerCoverOpen',
  fault: 'printerFault',
  address: 'printerAddressWrong',
  host: 'printerHostAway',
} as const satisfies Record<PrinterTrouble, string>

/** Why a slip isn't on paper; null if it is, or if one printed by hand has replaced it. */
export const troubleIn = (outcome: SlipOutcome): PrinterTrouble | null =>
  outcome.printed || outcome.trouble === 'replaced' ? null : outcome.trouble

export const troubleText = (name: string, trouble: PrinterTrouble): string => string(texts[trouble], { name })

export const tellTrouble = (name: string, trouble: PrinterTrouble): void => showToast(troubleText(name, trouble))

/** For slips that wait: the host reports their trouble at every question, but staff hear of each once. */
export function tellingOnce(name: string): (trouble: PrinterTrouble) => void {
  let isTold = false
  return (trouble) => {
    if (!isTold) tellTrouble(name, trouble)
    isTold = true
  }
}
