/*
 * Keeps the working hours of staff as attendance records. The job takes the wish from the state it
 * was asked with, makes all changes in a single write, and then tells the store. Clocking out
 * closes the last record and may open a new one through the same function as clocking in.
 */
import { nowInSeconds } from '../../common/clock'
import { newUuid } from '../../common/randomText'
import { today } from '../../common/time'
import { ActionTypes, type RootState } from '../../store'
import type { Editor } from '../engine/editor'
import { staff_attendance } from '../schema'
import type { Job } from './context'

/** Clocks the staff member on duty in or out. */
export const staffAttendanceEntryIntoRealm: Job = ({ realm, store }, asked) => {
  const { staffAttendanceClockState: isClockIn, staffAttendanceLastRecord: last } = asked.dashboard
  // Clocking out without a last record has nothing to close, so the store isn't told of a success
  // either.
  if (!isClockIn && !last) return
  realm.write((edit) => {
    if (isClockIn) staffAttendanceEntryForClockIn(edit, asked)
    else staffAttendanceEntryForClockOut(edit, asked, last!._id)
  })
  // An error thrown in the write above skips this, so success is announced only for what was
  // written.
  store.dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_WRITE_SUCCESS_NOTIFIER, payload: true })
}

function staffAttendanceEntryForClockIn(
  edit: Editor,
  { dashboard: { staffDetails: staff }, realmReducer }: RootState,
): void {
  if (!staff) throw new Error('Nobody is on duty')
  edit.create(staff_attendance, {
    id: newUuid(),
    hq_id: staff.hq_id,
    restaurant_id: realmReducer.restaurantDetail?.id,
    user_id: staff.user_id,
    user_type: staff.user_type,
    user_roles: staff.user_roles,
    clock_in: 1,
    clock_out: 0,
    start_epoch: nowInSeconds(),
    date: today(),
    type: 1,
  })
}

function staffAttendanceEntryForClockOut(edit: Editor, asked: RootState, recordId: string): void {
  const record = edit.objectForPrimaryKey(staff_attendance, recordId)
  if (!record) throw new Error(`There is no attendance record ${recordId}`)
  record.clock_out = 1
  record.end_epoch = nowInSeconds()
  // In seconds: from 1000 to 4600 makes 3600. Without a start, `&&` passes on the empty value,
  // where a subtraction from null would give the whole epoch as duration.
  record.duration = record.start_epoch && record.end_epoch - record.start_epoch
  // Whoever leaves another outlet of the group by clocking out here has come to work here.
  if (record.restaurant_id !== asked.realmReducer.restaurantDetail?.id) staffAttendanceEntryForClockIn(edit, asked)
}
