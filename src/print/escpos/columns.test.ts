/*
 * Checks by exact output where the parts of a printed line begin and where a long text breaks.
 */
import { expect, test } from 'vitest'
import { stretchesOf, wrapWords } from './columns'

test('words in scripts that join or run from right to left are drawn as a whole, amounts in their columns', () => {
  // The Arabic begins at 6 and takes 15 columns; two spaces later, 24.00 stands at 23.
  expect(stretchesOf('2 x   ايكن باكر (بسر)  24.00')).toEqual([
    { text: '2', column: 0, columns: 1 },
    { text: 'x', column: 2, columns: 1 },
    { text: 'ايكن باكر (بسر)', column: 6, columns: 15 },
    { text: '24.00', column: 23, columns: 5 },
  ])
})

// At 17 columns, 14 and the 4 of `（四` are too many, so the bracket moves down with its letter.
test.each([
  ['1x Kuah Kacang, 12x Telur', ['1x Kuah Kacang,', '12x Telur']],
  ['(2) 全家福套餐（四人份）, 小辣', ['(2) 全家福套餐', '（四人份）, 小辣']],
  [`${' '.repeat(10)}Kangkung`, [`${' '.repeat(9)}Kangkung`]],
])('a line ends between words, so that no number falls apart, and in Chinese after any letter: %s', (text, lines) => {
  expect(wrapWords(text, 17)).toEqual(lines)
})
