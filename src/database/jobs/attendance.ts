import { nowInSeconds } from '../../common/clock'
import { newUuid } from '../../common/randomText'
import { today } from '../../common/time'
import { ActionTypes, type RootState } from '../../store'
import { staff_attendance } from '../schema'
import type { Job } from './context'

/** Clocks the staff member on duty in or out. */
export const staffAttendanceEntryIntoRealm: Job = ({ realm, store }, asked) => {
  const { staffAttendanceClockState: isClockIn, staffAttendanceLastRecord: last } = asked.dashboard
  if (!isClockIn && !last) return
  const restaurantId = asked.realmReducer.restaurantDetail?.id
  realm.write((edit) => {
    if (isClockIn) return void edit.create(staff_attendance, clockIn(asked))
    const record = edit.objectForPrimaryKey(staff_attendance, last!._id)
    if (!record) throw new Error(`There is no attendance record ${last!._id}`)
    record.clock_out = 1
    record.end_epoch = nowInSeconds()
    record.duration = record.start_epoch && record.end_epoch - record.start_epoch
    // Whoever leaves another outlet of the group by clocking out here has come to work here.
    if (record.restaurant_id !== restaurantId) edit.create(staff_attendance, clockIn(asked))
  })
  store.dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_WRITE_SUCCESS_NOTIFIER, payload: true })
}

function clockIn({ dashboard: { staffDetails: staff }, realmReducer }: RootState) {
  if (!staff) throw new Error('Nobody is on duty')
  return {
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
  }
}
