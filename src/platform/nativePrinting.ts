/** The printing module of an iOS shell: it lays slips out, prints them and reports through "onPrinterConnected". */
export interface NativePrinting {
  callConfigPrintingMethod(request: object, records: readonly object[], user: object | null, send_resp: boolean): void
  callPrintingMethod(...oldFormat: readonly unknown[]): void
  dynamicQRIosPrint(message: object, records: readonly object[]): void
  IPTestingIOS(address: string, text: string): void
  openCashDrawer(code: string, address: string, fromQueue: boolean): void
  printerStatus(entry: { action: 'printer_status'; ip: string }): void
}

/** Null in a browser, where the device host prints. */
export const nativePrinting = (globalThis as { PrintNativeModule?: NativePrinting }).PrintNativeModule ?? null

/** What the module reports: a printer's state, a print that has begun or ended, a drawer that opened or didn't. */
export interface NativePrinterEvent {
  action?: string
  ip?: string
  printer_status?: 0 | 1
  printing_id?: string
  is_printed_manually?: boolean | number
  print_not_needed?: number
  msg?: string
  isForCashDrawer?: boolean
}

interface PrinterEvents {
  addListener(name: 'onPrinterConnected', listener: (event: NativePrinterEvent) => void): { remove(): void }
}

/** The module's events; in a browser none ever comes. */
export const RTNEventManager1: PrinterEvents = (globalThis as { RTNEventManager1?: PrinterEvents })
  .RTNEventManager1 ?? { addListener: () => ({ remove() {} }) }
