/** Bluetooth printers have a hardware address, network printers an IP address with a port. */
export function isBluetoothPrinter(address: string): boolean {
  return /^([0-9a-f]{2}[:-]){5}[0-9a-f]{2}$/i.test(address)
}
