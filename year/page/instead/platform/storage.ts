import type { StorageKey, TextStore } from '../../../../src/platform/storage'
import { machine } from '../../machine'

export const storage = textStore<StorageKey>(machine.disk.plain)

export function textStore<Key extends string>(texts: Map<string, string>): TextStore<Key> {
  return {
    get: async (key) => texts.get(key) ?? null,
    set: async (key, value) => void (machine.isOn() && texts.set(key, value)),
    remove: async (key) => void (machine.isOn() && texts.delete(key)),
  }
}
