/** Composes every slip of the restaurant: records in, records for the printers out. */
export { generateCashierReportData } from './cashSlips'
export { generatePrintData, type SlipRecord } from './printData'
export { createPrinterMappingsHelper, type PrinterMappings } from './printerMappings'
