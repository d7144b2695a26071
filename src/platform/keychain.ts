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
