import { createHash, randomBytes } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { writeOwnFile } from './ownFile'

export interface Device {
  id: string
  name: string
  pairedAt: string
  /** The credential itself lies on the device only. */
  credentialHash: string
}

const hashOf = (credential: string) => createHash('sha256').update(credential).digest('hex')

/** The devices that may use this host, kept in a file. */
export function openDevices(file: string) {
  let devices: Device[] = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : []
  const keep = (next: Device[]) => {
    writeOwnFile(file, JSON.stringify(next, null, 2))
    devices = next
  }
  const find = (credential: string) => {
    const hash = hashOf(credential)
    return devices.find(({ credentialHash }) => credentialHash === hash)
  }
  return {
    list: () => devices,
    find,
    isPaired: (credential: string) => find(credential) !== undefined,
    /** Names the new device by its kind and a number ("iPad 2"), and returns its credential. */
    pair(kind: string): string {
      const numbers = devices.map(({ name }) => (name.startsWith(`${kind} `) && Number(name.slice(kind.length))) || 0)
      const name = `${kind} ${Math.max(0, ...numbers) + 1}`
      const credential = randomBytes(32).toString('base64url')
      const id = randomBytes(6).toString('hex')
      keep([...devices, { id, name, pairedAt: new Date().toISOString(), credentialHash: hashOf(credential) }])
      return credential
    },
    remove: (id: string) => keep(devices.filter((device) => device.id !== id)),
  }
}

export type Devices = ReturnType<typeof openDevices>
