/** The printing module of an iOS shell: it lays slips out, prints them and reports through "onPrinterConnected". */
export interface NativePrinting {
  callConfigPrintingMethod(request: object, records: readonly object[], user: object | null, sendResult: boolean): void
  callPrintingMethod(...oldFormat: readonly unknown[]): void
  dynamicQRIosPrint(message: object, records: readonly object[]): void
  IPTestingIOS(address: string, text: string): void
  openCashDrawer(code: string, address: string, fromQueue: boolean): void
  printerStatus(entry: { action: 'printer_status'; ip: string }): void
}

/** Null in a browser, where the device host prints. */
export const nativePrinting = (globalThis as { PrintNativeModule?: NativePrinting }).PrintNativeModule ?? null
