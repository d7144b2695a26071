import type { Attendance, StaffAccount } from '../database/schema'

const clockRecord = 1

/** The stay that a staff member has begun and not yet ended; null for somebody who may clock in. */
export function openStay(records: readonly Attendance[], { user_id, hq_id }: StaffAccount): Attendance | null {
  const own = records.filter((record) => isOf(record, user_id, hq_id))
  const newest = own.reduce<Attendance | null>((last, next) => (startOf(next) >= startOf(last) ? next : last), null)
  return newest && isOpenStay(newest) ? newest : null
}

/** Whether somebody who clocked in with this record is still there. */
const isOpenStay = ({ type, clock_in, clock_out }: Attendance) =>
  type === clockRecord && clock_in === 1 && clock_out === 0

const isOf = (record: Attendance, userId: string | null, hqId: string | null) =>
  record.type === clockRecord && record.user_id === userId && record.hq_id === hqId

const startOf = (record: Attendance | null) => record?.start_epoch ?? 0
