/*
 * Checks how pairing codes run out, are used up and withstand guessing, on a clock that the tests
 * set by hand.
 */
import { expect, test } from 'vitest'
import { createPairingCodes } from './pairingCodes'

test('a code works once, within ten minutes, however it is typed', () => {
  let time = 0
  const codes = createPairingCodes(() => time)
  const [first, second] = [codes.issue(), codes.issue()]
  time = 9 * 60_000
  expect(codes.redeem(` ${first.toLowerCase().replace('-', '')}`, 'phone')).toBe('accepted')
  expect(codes.redeem(first, 'phone')).toBe('wrong')
  // At exactly 600,000 milliseconds the code is over, as its expiry must be later than now.
  time = 10 * 60_000
  expect(codes.redeem(second, 'phone')).toBe('wrong')
})

test('guessing is held up, also for whoever guesses right then, and for nobody else', () => {
  let time = 0
  const codes = createPairingCodes(() => time)
  const [code, other] = [codes.issue(), codes.issue()]
  for (let guess = 0; guess < 10; guess++) expect(codes.redeem(`AAAA-AAA${guess}`, 'guest')).toBe('wrong')
  expect(codes.redeem(code, 'guest')).toBe('too-many-tries')
  expect(codes.redeem(other, 'phone')).toBe('accepted')
  // The tries made at 0 are older than a minute now. The refused try never reached the code, so it
  // still works.
  time = 61_000
  expect(codes.redeem(code, 'guest')).toBe('accepted')
})
