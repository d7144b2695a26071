/** What screens need of printing. */
export type { ClosedShift, PrintAsk, PrintResult } from './printAsk'
export { PrintOfflineComponent, type PrintReceiptType } from './PrintOfflineComponent'
export { checkIsPrintEnable, startPrinting } from './startPrinting'
export { usePrint } from './usePrint'
export { usePrinterWatch } from './watch/usePrinterWatch'
