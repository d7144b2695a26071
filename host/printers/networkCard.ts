import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'

/**
 * The number of the network card at an address, from this machine's list of its neighbours: it changes when another
 * printer takes the address. Null for printers behind a router, which no such list has.
 */
export async function networkCardAt(address: string): Promise<string | null> {
  try {
    return findCard(await readNeighbours(), address.split(':')[0])
  } catch {
    return null
  }
}

async function readNeighbours(): Promise<string> {
  if (process.platform === 'linux') return readFile('/proc/net/arp', 'utf8')
  const all = process.platform === 'win32' ? '-a' : '-an'
  return (await promisify(execFile)('arp', [all], { timeout: 1000, windowsHide: true })).stdout
}

export function findCard(neighbours: string, ip: string): string | null {
  const line = neighbours.split('\n').find((one) => one.split(/[\s()]+/).includes(ip))
  const card = line?.match(/([\da-f]{1,2}[:-]){5}[\da-f]{1,2}/i)?.[0] ?? null
  return card === '00:00:00:00:00:00' ? null : card
}
