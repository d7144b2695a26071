/** What screens need of printing. */
export { PrintOfflineComponent, type PrintReceiptType } from './PrintOfflineComponent'
export { startPrinting } from './startPrinting'
export { usePrint } from './usePrint'
export { usePrinterWatch } from './watch/usePrinterWatch'
