export type ConnectionType = 'bluetooth' | 'network'

/** The form of a printer's address alone says how to reach it. */
export function determineConnectionType(address: string): ConnectionType | null {
  if (/^([\da-f]{2}[:-]){5}[\da-f]{2}$/i.test(address)) return 'bluetooth'
  return /^\d+\.\d+\.\d+\.\d+:\d+$/.test(address) ? 'network' : null
}

export const isBluetoothPrinter = (address: string): boolean => determineConnectionType(address) === 'bluetooth'

/** Whether the printer at an address answered last. */
export function isPrinterConnectedToIpAddress(
  printers: Readonly<Record<string, { readonly isConnected: boolean } | undefined>>,
  address: string | null | undefined,
): boolean {
  return address != null && Object.hasOwn(printers, address) && Boolean(printers[address]?.isConnected)
}
