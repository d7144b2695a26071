/** What screens need of printing. */
export { PrintOfflineComponent, type PrintReceiptType } from './PrintOfflineComponent'
export { printOwed } from './printOwed'
export { startPrinting } from './startPrinting'
export { usePrint } from './usePrint'
export { usePrinterWatch } from './watch/usePrinterWatch'
