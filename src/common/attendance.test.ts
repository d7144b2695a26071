/*
 * Builds small clock records and asks `openStay` which of them is still running for one person.
 * Records are plain objects, and the same object must come back, which `toBe` checks by identity.
 */
import { expect, test } from 'vitest'
import { openStay } from './attendance'

const ana = { user_id: 'ana', hq_id: 'hq' }
/**
 * `other` is spread last, so it can replace the person or the type.
 */
const stay = (start_epoch: number, clock_out: 0 | 1, other = {}) => ({
  ...ana,
  type: 1,
  clock_in: 1,
  clock_out,
  start_epoch,
  ...other,
})

test('whoever began a stay last and has not ended it is clocked in', () => {
  const [morning, evening] = [stay(100, 1), stay(200, 0)]
  expect(openStay([], ana)).toBeNull()
  expect(openStay([evening, morning], ana)).toBe(evening)
  expect(openStay([stay(100, 0), stay(200, 1)], ana)).toBeNull()
  // Both stays begin at 200: on equal times `openStay` takes the one later in the list, here the
  // open one.
  expect(openStay([stay(200, 1), evening], ana)).toBe(evening)
})

test('other staff, other groups and other kinds of records do not count', () => {
  const others = [{ user_id: 'budi' }, { hq_id: 'other' }, { type: 2 }]
  expect(
    openStay(
      others.map((other) => stay(100, 0, other)),
      ana,
    ),
  ).toBeNull()
})
