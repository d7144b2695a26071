/*
 * Depth counts, not number: a hundred brackets inside a text or side by side pass, sixty levels
 * are refused.
 */
import { expect, test } from 'vitest'
import { parseShallow } from './shallowJson'

test('brackets in texts are no lists, and lists that lie deep in one another are refused', () => {
  // The escaped quote and the final backslash would end the text at the wrong place if escapes
  // weren't skipped.
  const value = [{ note: `"${'['.repeat(100)}\\` }, ...Array.from({ length: 100 }, () => [])]
  expect(parseShallow(JSON.stringify(value))).toEqual(value)
  expect(() => parseShallow('{"a":['.repeat(30) + ']}'.repeat(30))).toThrow('too deeply')
})
