/*
 * Checks how a default in seconds becomes a figure with a unit, how that becomes an expiry, and
 * where the shortest accepted time lies.
 */
import { expect, test } from 'vitest'
import { getTimeFromSettings, qrValidTime, isLongEnough } from './validity'

test('the default is shown in the unit that the restaurant asks for, and expires on a whole second', () => {
  expect(getTimeFromSettings({ qr_ordering_def_validity: 5400 })).toEqual({ qrDuration: '90', unit: 'minutes' })
  expect(getTimeFromSettings({ qr_ordering_time_format: 'hours' })).toBe(null)
  // 4000 seconds are 1.11… hours; multiplied back and rounded they are 4000 again, so the expiry
  // from 1000 is exactly 5000.
  const inHours = getTimeFromSettings({ qr_ordering_def_validity: 4000, qr_ordering_time_format: 'hours' })!
  expect(inHours.unit).toBe('hours')
  expect(qrValidTime(inHours, 1000)).toBe(5000)
})

// Both sides of each limit; an empty field counts as 0.
test.each([
  ['10', 'minutes', true],
  ['9', 'minutes', false],
  ['1', 'hours', true],
  ['', 'hours', false],
] as const)('%s %s are long enough: %s', (qrDuration, unit, isAccepted) => {
  expect(isLongEnough({ qrDuration, unit })).toBe(isAccepted)
})
