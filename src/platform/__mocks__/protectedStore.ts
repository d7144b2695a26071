/** `protectedStore` in memory, for tests. */
const entries = new Map<string, string>()

export const protectedStore = {
  // A missing key reads as null; a stored empty string comes back unchanged.
  get: async (key: string) => entries.get(key) ?? null,
  set: async (key: string, value: string) => void entries.set(key, value),
  remove: async (key: string) => void entries.delete(key),
}
