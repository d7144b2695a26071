import { deviceStore } from './deviceStore'

/** Texts that outlive a restart. They lie in the clear: what nobody else may read belongs into `protectedStore`. */
export const storage = {
  async get(key: string): Promise<string | null> {
    return (await (await deviceStore()).get('plain', key)) ?? null
  },
  async set(key: string, value: string): Promise<void> {
    await (await deviceStore()).put('plain', value, key)
  },
  async remove(key: string): Promise<void> {
    await (await deviceStore()).delete('plain', key)
  },
}
