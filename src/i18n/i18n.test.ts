/*
 * Checks the text tables against each other, then the lookup with its fallbacks and placeholders.
 */
import { afterEach, describe, expect, test } from 'vitest'
import { setLanguage, stringE } from '.'
import { areas, EnglishStrings, IndonesianStrings } from './tables'

// The language is shared by the whole module, so a test that changes it would affect the next.
afterEach(() => setLanguage('en'))

describe('string tables', () => {
  test('every key stands in one area only', () => {
    const keys = areas.flatMap((area) => Object.keys(area))
    expect(keys).toHaveLength(new Set(keys).size)
  })

  test('both languages fill the same placeholders, and no text is empty', () => {
    // Sorted, because the two languages may put their placeholders in a different order.
    const names = (text?: string) => (text?.match(/%\{\w+\}/g) ?? []).sort()
    for (const [key, english] of EnglishStrings) {
      const indonesian = IndonesianStrings.get(key)
      expect(english && indonesian, key).toBeTruthy()
      expect(names(indonesian), key).toEqual(names(english))
    }
  })
})

// 'ms' has no table and falls back to English. A 0 is shown while null leaves a gap, '$& $1' goes
// in literally, and 'constructor' must not find an object's built-in member. Keys without an entry
// are spelled out, unless they contain a point.
test.each([
  ['en', 'cancel', {}, 'Cancel'],
  ['id', 'cancel', {}, 'Batal'],
  ['ms', 'cancel', {}, 'Cancel'],
  ['id', 'tableNo', { tableNo: 12 }, 'Meja 12'],
  ['en', 'guest', { number: 0 }, 'Guest 0'],
  ['en', 'payingFor', { name: '$& $1' }, 'Paying For $& $1'],
  ['en', 'payingFor', { name: null }, 'Paying For '],
  ['en', 'Item Total', {}, 'Item Total'],
  ['en', 'notes', {}, 'Notes: '],
  ['id', 'off', {}, 'DISKON'],
  ['id', 'settleBill', {}, 'settle bill'],
  ['en', 'card_onDelivery', {}, 'card on delivery'],
  ['id', 'Serv. Charge', {}, 'Serv. Charge'],
  ['en', 'constructor', {}, 'constructor'],
  ['en', undefined, {}, ''],
])('%s: %s with %o shows "%s"', (language, key, values, text) => {
  setLanguage(language)
  expect(stringE(key, values)).toBe(text)
})
