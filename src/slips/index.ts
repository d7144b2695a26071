/** Composes every slip of the restaurant: records in, records for the printers out. */
export { cashDrawerKick, type DrawerKick } from './cashDrawerKick'
export type { CashierReportFigures } from './cashierReport'
export { generateCashierReportData } from './cashSlips'
export type { SlipRecord } from './oldRecord'
export { generateOrderPrintPopUpResponse, type OrderPrintPopUpResponse } from './orderCounters'
export { generatePrintData } from './printData'
export { createPrinterMappingsHelper, type PrinterMappings } from './printerMappings'
export { generateDynamicQrPrintData } from './tableQr'
