import { deviceStore } from './deviceStore'
import { protectedStore } from './protectedStore'

export type Credentials = { username: string; password: string }

const entry = 'keychain'

/** The one user-name and password pair that the app keeps on its device, by which a device is known for good. */
export const keychain = {
  async get(): Promise<Credentials | null> {
    const text = await protectedStore.get(entry)
    return text === null ? null : JSON.parse(text)
  },
  set(username: string, password: string): Promise<void> {
    return protectedStore.set(entry, JSON.stringify({ username, password } satisfies Credentials))
  },
}

/** Deletes all that is protected, sessions and the deployment's keys above all, but for that pair. */
export async function forgetSecrets(): Promise<void> {
  const store = await deviceStore()
  for (const key of await store.getAllKeys('protected')) if (key !== entry) await store.delete('protected', key)
}
