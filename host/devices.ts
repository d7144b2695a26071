import { createHash, randomBytes } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readOwnFile, writeOwnFile } from './ownFile'

export interface Device {
  id: string
  name: string
  pairedAt: string
  /** When it last asked for something, or had a line open. */
  lastHereAt?: string
  /** Of the credential only a hash is kept: whoever reads this file can't pose as the device. */
  credentialHash: string
  /** A removed device stays in the list, so that it can be told to delete its data. */
  isRemoved?: boolean
}

/** A restart of the host forgets at most so much of when devices were last here. */
const visitsKeptEvery = 10 * 60_000

const hashOf = (credential: string) => createHash('sha256').update(credential).digest('hex')

/** The devices that may use this host, kept in a file. */
export function openDevices(file: string) {
  let devices: Device[] = existsSync(file) ? readOwnFile(file) : []
  let visitsKeptAt = 0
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
    /** Notes that a device is here. False for one that isn't paired. */
    receive(credential: string): boolean {
      const device = find(credential, list())
      if (!device) return false
      device.lastHereAt = new Date().toISOString()
      if (Date.now() - visitsKeptAt < visitsKeptEvery) return true
      visitsKeptAt = Date.now()
      try {
        keep(devices)
      } catch (cause) {
        // A full disk keeps nobody out.
        console.error('When devices were last here was not stored', cause)
      }
      return true
    },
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
