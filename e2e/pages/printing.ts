import { PrintConfig } from '../../src/print/printConfig'

/** What the printing tests call from outside. */
export const printing = { print: PrintConfig.NewReceiptPrintFormat }

Object.assign(window, { printing })
