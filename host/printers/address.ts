import { isIPv4 } from 'node:net'
import { networkInterfaces } from 'node:os'
import { determineConnectionType } from '../../src/common/printerAddress'

/** Ports on which printers take raw bytes. Print servers on this machine use them too. */
const rawPorts = { first: 9100, count: 100 }
const virtualPrinters = 20
const lowestPort = 1024

/**
 * Whether a printer can stand at an address. Staff type in addresses of their own, and the host must not become their
 * way to this machine's database or to the mail and log-in services of the network. `virtualPort` is where the virtual
 * printers begin.
 */
export function isPrinterAddress(address: string, virtualPort: number): boolean {
  const type = determineConnectionType(address)
  if (type !== 'network') return type === 'bluetooth'
  const [host, portText] = address.split(':')
  const port = Number(portText)
  if (!isIPv4(host) || port < lowestPort || port > 65_535) return false
  const isWithin = (first: number, count: number) => port >= first && port < first + count
  return !isThisMachine(host) || isWithin(rawPorts.first, rawPorts.count) || isWithin(virtualPort, virtualPrinters)
}

function isThisMachine(host: string): boolean {
  const own = Object.values(networkInterfaces()).flatMap((addresses) => addresses?.map(({ address }) => address))
  return /^(0|127)\./.test(host) || own.includes(host)
}
