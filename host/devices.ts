import { createHash, randomBytes } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readOwnFile, writeOwnFile } from './ownFile'

export interface Device {
  id: string
  name: string
  pairedAt: string
  /** Of the credential only a hash is kept: whoever reads this file can't pose as the device. */
  credentialHash: string
  /** A removed device stays in the list, so that it can be told to delete its data. */
  isRemoved?: boolean
}

const hashOf = (credential: string) => createHash('sha256').update(credential).digest('hex')

/** The devices that may use this host, kept in a file. */
export function openDevices(file: string) {
  let devices: Device[] = existsSync(file) ? readOwnFile(file) : []
  const keep = (next: Device[]) => {
    writeOwnFile(file, JSON.stringify(next, null, 2))
    devices = next
  }
  const list = () => devices.filter(({ isRemoved }) => !isRemoved)
  const find = (credential: string, among = devices) => {
    const hash = hashOf(credential)
    return among.find(({ credentialHash }) => credentialHash === hash)
  }
  return {
    list,
    find,
    isPaired: (credential: string) => find(credential, list()) !== undefined,
    isRemoved: (credential: string) => Boolean(find(credential)?.isRemoved),
    /** Names the new device by its kind and a number ("iPad 2"), and returns its credential. */
    pair(kind: string): string {
      const numbers = list().map(({ name }) => (name.startsWith(`${kind} `) && Number(name.slice(kind.length))) || 0)
      const name = `${kind} ${Math.max(0, ...numbers) + 1}`
      const credential = randomBytes(32).toString('base64url')
      const id = randomBytes(6).toString('hex')
      keep([...devices, { id, name, pairedAt: new Date().toISOString(), credentialHash: hashOf(credential) }])
      return credential
    },
    remove: (id: string) => keep(devices.map((device) => (device.id === id ? { ...device, isRemoved: true } : device))),
  }
}

export type Devices = ReturnType<typeof openDevices>
