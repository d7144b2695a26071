/*
 * Checks whole header values that `inPlainLetters` gives back, for names in quotes, bare, escaped
 * and already encoded.
 */
import { expect, test } from 'vitest'
import { inPlainLetters } from './fileNames'

/**
 * Node.js reads a header's bytes as latin1, so the two UTF-8 bytes of é arrive as two characters.
 */
const asSent = (text: string) => Buffer.from(text).toString('latin1')

test.each([
  ['attachment; filename="a b.csv"', 'attachment; filename="a b.csv"'],
  [
    asSent('attachment; filename="café (1).csv"; size=4'),
    "attachment; filename*=UTF-8''caf%C3%A9%20%281%29.csv; size=4",
  ],
  [asSent('attachment; filename=売上.csv'), "attachment; filename*=UTF-8''%E5%A3%B2%E4%B8%8A.csv"],
  ['attachment; filename="caf\xe9 \\"x\\".csv"', "attachment; filename*=UTF-8''caf%C3%A9%20%22x%22.csv"],
  [
    asSent(`inline; filename="é.csv"; filename*=UTF-8''%C3%A9.csv`),
    `inline; filename="_.csv"; filename*=UTF-8''%C3%A9.csv`,
  ],
])('%s is passed on as %s', (given, passedOn) => {
  expect(inPlainLetters(given)).toBe(passedOn)
})
