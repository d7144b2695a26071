import { formatOf } from '../../src/print/paperFormat'
import { PrintConfig } from '../../src/print/printConfig'

/** What the printing tests call from outside. */
export const printing = { print: PrintConfig.NewReceiptPrintFormat, formatOf }

Object.assign(window, { printing })
