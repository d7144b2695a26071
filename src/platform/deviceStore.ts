import { openDB, type DBSchema, type IDBPDatabase } from 'idb'

interface DeviceStore extends DBSchema {
  plain: { key: string; value: string }
  protected: { key: string; value: { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer } }
  keys: { key: string; value: CryptoKey }
}

let opened: Promise<IDBPDatabase<DeviceStore>> | null = null

/** The device's own small database: settings and session texts, and the key that enciphers the protected ones. */
export function deviceStore(): Promise<IDBPDatabase<DeviceStore>> {
  opened ??= openDB<DeviceStore>('device', 1, {
    upgrade(db) {
      db.createObjectStore('plain')
      db.createObjectStore('protected')
      db.createObjectStore('keys')
    },
    terminated: forget,
  })
  opened.catch(forget)
  return opened
}

/** After a failure the next caller opens the database again. */
function forget(): void {
  opened = null
}
