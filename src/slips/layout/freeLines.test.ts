/*
 * Checks how address lines are broken at commas and how closing lines join the notes.
 */
import { expect, test } from 'vitest'
import { appendCounterFooter, separateAddress } from './freeLines'

test('breaks an address at its commas', () => {
  expect(separateAddress(['Kedai'], 'No 5, Jalan Ampang, Kuala Lumpur')).toEqual([
    'Kedai',
    'No 5, Jalan Ampang',
    'Kuala Lumpur',
  ])
  // At 34 characters this piece is over the limit of 30 by itself, yet it stays whole and leaves
  // no empty line before it.
  const longFirstLine = 'Lot 1.23 First Floor The Long Mall'
  expect(separateAddress([], `${longFirstLine}, KL`)).toEqual([longFirstLine, 'KL'])
  expect(separateAddress([], null)).toEqual([])
})

test("closes notes with the restaurant's lines, but makes none of them alone", () => {
  const restaurant = { settings: { print: { counter_footer: ['Thank you', '  ', 'Visit again'] } } }
  expect(appendCounterFooter(['Extra spicy'], restaurant)).toEqual(['Extra spicy', 'Thank you', 'Visit again'])
  expect(appendCounterFooter([], restaurant)).toEqual([])
})
