import { KeyName } from '../constants'
import { ownEntry } from '../ownEntry'
import { localize } from '../texts/localize'
import type { SlipItem } from './routing'

/** A dish that is off, and why. */
export type DeclinedItem = SlipItem & {
  readonly decline_reason?: {
    readonly decline_item_code?: number | null
    readonly decline_reason?: string | null
  } | null
}

/** The usual reasons follow the print language, any other stands in the words of whoever gave it. */
export function reasonNote(reason: string | null | undefined, language: string): string[] {
  if (!reason?.trim()) return []
  const key = ownEntry(usualReasons, reason.trim().toLowerCase())
  return [`${localize(KeyName.REASON, language)}: ${key ? localize(key, language) : reason}`]
}

const usualReasons: Readonly<Record<string, string>> = {
  'dish out of stock': KeyName.DISH_OUT_OF_STOCK_TEXT,
  'variant out of stock': KeyName.VARIANT_OUT_OF_STOCK_TEXT,
  'add on out of stock': KeyName.ADDON_OUT_OF_STOCK_TEXT,
}
