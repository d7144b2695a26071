import { expect, test } from 'vitest'
import { getTimeFromSettings, qrValidTime, isLongEnough, typedDuration } from './validity'

test('the default is shown in the unit that the restaurant asks for, and expires on a whole second', () => {
  expect(getTimeFromSettings({ qr_ordering_def_validity: 5400 })).toEqual({ qrDuration: '90', unit: 'minutes' })
  expect(getTimeFromSettings({ qr_ordering_time_format: 'hours' })).toBe(null)
  const inHours = getTimeFromSettings({ qr_ordering_def_validity: 4000, qr_ordering_time_format: 'hours' })!
  expect(inHours.unit).toBe('hours')
  expect(qrValidTime(inHours, 1000)).toBe(5000)
})

test.each([
  ['0045', 'minutes', '45', true],
  ['1234', 'minutes', '123', true],
  ['9', 'minutes', '9', false],
  ['1-0', 'minutes', '10', true],
  ['123', 'hours', '12', true],
  ['0', 'hours', '', false],
] as const)('typing %s %s gives "%s"', (typed, unit, qrDuration, isAccepted) => {
  expect(typedDuration(typed, unit)).toBe(qrDuration)
  expect(isLongEnough({ qrDuration, unit })).toBe(isAccepted)
})
