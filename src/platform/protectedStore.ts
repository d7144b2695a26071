import { deviceStore } from './deviceStore'
import type { TextStore } from './storage'

type ProtectedKey = 'storage_Key' | 'keychain' | 'deviceKey' | 'settings' | `syncUser/${string}`

/**
 * `storage` for secrets: the session, the keychain pair, the deployment's keys. Each text is enciphered under its
 * name with a key that the browser uses but never hands out, so a copy of the profile's files can't be read elsewhere.
 */
export const protectedStore: TextStore<ProtectedKey> = {
  async get(key) {
    const entry = await (await deviceStore()).get('protected', key)
    if (!entry) return null
    const plain = await crypto.subtle.decrypt(cipher(key, entry.iv), await deviceKey(), entry.data)
    return new TextDecoder().decode(plain)
  },
  async set(key, value) {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const data = await crypto.subtle.encrypt(cipher(key, iv), await deviceKey(), new TextEncoder().encode(value))
    await (await deviceStore()).put('protected', { iv, data }, key)
  },
  async remove(key) {
    await (await deviceStore()).delete('protected', key)
  },
}

const cipher = (key: string, iv: Uint8Array<ArrayBuffer>) => ({
  name: 'AES-GCM',
  iv,
  additionalData: new TextEncoder().encode(key),
})

async function deviceKey(): Promise<CryptoKey> {
  const store = await deviceStore()
  const known = await store.get('keys', 'device')
  if (known) return known
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  // Two first calls may create a key at the same time: the one that was stored first is used.
  const transaction = store.transaction('keys', 'readwrite')
  const first = await transaction.store.get('device')
  if (!first) await transaction.store.put(fresh, 'device')
  await transaction.done
  return first ?? fresh
}
