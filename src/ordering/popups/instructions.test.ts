/*
 * Folds a series of presses over two lines, a and b, and joins ticked requests with typed text.
 */
import { expect, test } from 'vitest'
import { addSelectedItemId, allLines, noteOf } from './instructions'

test('"All" stays ticked for as long as any line is', () => {
  const after = (...ids: string[]) =>
    ids.reduce<string[]>((chosen, id) => addSelectedItemId(chosen, id, ['a', 'b']), [])
  expect(after(allLines, 'a')).toEqual([allLines, 'b'])
  expect(after(allLines, 'a', 'b')).toEqual([])
  // The first press on "All" replaces `b` with everything; the second empties the list.
  expect(after('b', allLines, allLines)).toEqual([])
})

test('a note is the ticked requests, then what was typed', () => {
  expect([noteOf(['B', 'A'], 'C'), noteOf([], 'C'), noteOf(['B'], '')]).toEqual(['B, A, C', 'C', 'B'])
})
