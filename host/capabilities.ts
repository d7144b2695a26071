import { join } from 'node:path'
import { version } from '../package.json'
import type { HostCalls } from '../src/common/hostCalls'
import { ping } from './ping'
import { createPrinters, serialLinesFrom } from './printers'

export type Capabilities = {
  [N in keyof HostCalls]: (args: HostCalls[N]['args']) => Promise<HostCalls[N]['reply']>
}

/** What paired windows may ask for, by name. */
export function createCapabilities(dataDir: string, bluetoothPrinters: string): Capabilities {
  const printers = createPrinters({
    journal: join(dataDir, 'printed-slips'),
    serialLines: serialLinesFrom(bluetoothPrinters),
  })
  return {
    ping: ({ host, timeout }) => ping(host, timeout),
    printSlip: ({ id, address, bytes }) => printers.print({ id, address, bytes: Buffer.from(bytes, 'base64') }),
    isPrinterReachable: ({ address }) => printers.isReachable(address),
    hasBluetooth: async () => printers.hasBluetooth(),
    servedVersion: async () => version,
  }
}
