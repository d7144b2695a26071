/*
 * Keeps texts in the `plain` part of what `deviceStore()` gives. Each call awaits `deviceStore()`
 * first, so callers have nothing to open, and a failure there rejects that call.
 */
import { deviceStore } from './deviceStore'

export type StorageKey =
  | 'avgServeTime'
  | 'bluetooth'
  | 'closeCountOfCampaignAdvertisement'
  | 'countryLng'
  | 'lastSavedOrderNo'
  | `lastSavedOrderNo ${string}`
  | 'lastSavedOrderSeq'
  | 'lastShownDate'
  | 'lastShownDateForCampaignAdvertisement'
  | `openCart ${string}`
  | 'partnerFEVersion'
  | 'pineLabPaymentInfo'
  | 'recordsLost'
  | 'terminalCallOffs'

export interface TextStore<Key extends string> {
  get(key: Key): Promise<string | null>
  set(key: Key, value: string): Promise<void>
  remove(key: Key): Promise<void>
}

/** Texts that outlive a restart. They lie in the clear: what nobody else may read belongs into `protectedStore`. */
export const storage: TextStore<StorageKey> = {
  async get(key) {
    // A missing key gives null, while a stored empty text comes back as it is.
    return (await (await deviceStore()).get('plain', key)) ?? null
  },
  async set(key, value) {
    // The value goes before the key here, the other way round than in `set`.
    await (await deviceStore()).put('plain', value, key)
  },
  async remove(key) {
    await (await deviceStore()).delete('plain', key)
  },
}
