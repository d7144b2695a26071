import { expect, test } from 'vitest'
import { restaurant_user, staff_attendance, type Attendance } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { openStay } from './attendance'

const ana = newRecord(restaurant_user, { user_id: 'ana', hq_id: 'hq' })
const stay = (start_epoch: number, clock_out: 0 | 1, other: Partial<Attendance> = {}) =>
  newRecord(staff_attendance, { type: 1, user_id: 'ana', hq_id: 'hq', clock_in: 1, clock_out, start_epoch, ...other })

test('whoever began a stay last and has not ended it is clocked in', () => {
  const [morning, evening] = [stay(100, 1), stay(200, 0)]
  expect(openStay([], ana)).toBeNull()
  expect(openStay([evening, morning], ana)).toBe(evening)
  expect(openStay([stay(100, 0), stay(200, 1)], ana)).toBeNull()
  expect(openStay([stay(200, 1), stay(200, 0, { id: 'later' })], ana)?.id).toBe('later')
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
