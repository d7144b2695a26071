/*
 * Runs `textPieces` over a table of texts, with each text as the name of its test.
 */
import { expect, test } from 'vitest'
import { textPieces } from './textPieces'

// Bold pieces stand in brackets here.
test.each([
  ['Closing $Bar$ counter', ['Closing', '[Bar]', 'counter']],
  ['Closing$Bar$', ['Closing', '[Bar]']],
  ['  no marks ', ['no marks']],
  ['$ Bar $', ['[ Bar ]']],
  ['a $b$ costs 5$ here', ['a', '[b]', 'costs 5$ here']],
  ['$b$$', ['[b]', '[]']],
  ['5$\nand $b$', ['5$\nand', '[b]']],
  [undefined, []],
])('%j', (text, pieces) => {
  // In "$b$$" the last sign both starts and ends its piece, hence the empty bold one.
  expect(textPieces(text).map((piece) => (piece.isBold ? `[${piece.text}]` : piece.text))).toEqual(pieces)
})
