/** Composes every slip of the restaurant: records in, records for the printers out. */
export { cashDrawerKick } from './cash/cashDrawerKick'
export { generateCashierReportData } from './cash/cashSlips'
export { generateOrderPrintPopUpResponse, type OrderPrintPopUpResponse } from './kitchen/orderCounters'
export { createPrinterMappingsHelper } from './kitchen/printerMappings'
export { generatePrintData } from './printData'
export { printsDocketsOf, tellsKitchenOfVoids } from './printKinds'
export { getSettingVal } from './printSettings'
export { generateDynamicQrPrintData } from './tableQr'
