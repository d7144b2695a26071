import { existsSync } from 'node:fs'
import { networkInterfaces } from 'node:os'
import { readOwnFile } from './ownFile'

/**
 * The address under which tablets and phones reach this machine. Browsers keep their database per address, so an
 * address that was found once stays in use until the owner names another.
 */
export function networkAddress(chosen: string, authorityFile: string): string {
  if (chosen !== 'on') return chosen
  const known = existsSync(authorityFile) ? readOwnFile(authorityFile).address : null
  const address = known ?? ownAddresses()[0]
  if (!address) throw new Error('This machine is in no network: connect it, or start without the network setting.')
  return address
}

/** True when devices would look for this machine under an address that it no longer has. */
export const isMoved = (address: string) => /^[\d.]+$/.test(address) && !ownAddresses().includes(address)

export const ownAddresses = () =>
  Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address)
