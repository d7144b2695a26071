/*
 * Fake timers hold the clock at noon, so ages and the day's bounds can be compared with fixed
 * texts. The language is shared by all tests, which is why it is set back after each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setLanguage } from '../i18n'
import { formatTime, getDateTimeInFormat, getDuration, isToday } from './time'

/**
 * Months count from 0, so 4 is May. The hour is local, which keeps "12:00 pm" true in every time
 * zone.
 */
const noon = new Date(2026, 4, 15, 12).getTime()
beforeEach(() => vi.useFakeTimers({ now: noon }))
afterEach(() => {
  vi.useRealTimers()
  setLanguage('en')
})

// Units are rounded down: 90 seconds are 1 minute, and 200,000 are 2.3 days, shown as 2.
test.each([
  [59, 'a min ago', 'semenit lalu'],
  [90, '1 mins ago', '1 menit lalu'],
  [3600, '1 hour ago', '1 jam lalu'],
  [7200, '2 hours ago', '2 jam lalu'],
  [86_400, '1 day ago', '1 hari lalu'],
  [200_000, '2 days ago', '2 hari lalu'],
])('an order placed %d seconds ago', (seconds, english, indonesian) => {
  expect(getDuration(noon - seconds * 1000, 'en', true)).toBe(english)
  // The short form takes its words from `string`, which follows this call and not the language
  // passed to `getDuration`.
  setLanguage('id')
  expect(getDuration(noon - seconds * 1000, 'id', true)).toBe(indonesian)
})

test('the last sync in the words of either language', () => {
  const lastSync = new Date(noon - 300_000).toISOString()
  expect(getDuration(lastSync)).toBe('5 minutes ago')
  setLanguage('id')
  expect(getDuration(lastSync, 'id')).toBe('5 menit lalu')
})

test('today ends at midnight of the device', () => {
  // Midnight itself belongs to the new day; 0 and null count as no time at all.
  const midnight = new Date(2026, 4, 15).getTime() / 1000
  expect([midnight - 60, midnight, 0, null].map(isToday)).toEqual([false, true, false, false])
})

test('count-downs read in minutes and seconds, clock times as asked', () => {
  // Minutes aren't carried into hours, and padding only fills up, so 6000 seconds read as 100
  // minutes.
  expect([0, 65, 599, 6000].map(formatTime)).toEqual(['00:00 min', '01:05 min', '09:59 min', '100:00 min'])
  expect(getDateTimeInFormat(noon, 'hh:mm a')).toBe('12:00 pm')
  expect(getDateTimeInFormat(null, 'hh:mm a')).toBe('')
})
