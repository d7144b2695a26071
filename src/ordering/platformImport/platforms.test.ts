import { expect, test } from 'vitest'
import { rd } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { foodpanda, grab, longestCode, prefixOf } from './platforms'

test.each([
  [foodpanda, '', 'FP', [4, 9]],
  [foodpanda, 'dpk7', 'dpk7', [4, 9]],
  [grab, '', 'GF', [3, 4]],
  [grab, '1-CY', '1-CY', [3, 4, 5, 6, 7, 8, 9]],
])('the prefix, and the lengths at which a code is sent %#', (platform, rest_id, prefix, lengths) => {
  expect(prefixOf(platform, newRecord(rd, { offline_platforms: [{ name: platform.name, rest_id }] }))).toBe(prefix)
  const typable = Array.from({ length: longestCode(prefix) + 1 }, (_, length) => length)
  expect(typable.filter((length) => platform.isWholeCode('1'.repeat(length)))).toEqual(lengths)
})
