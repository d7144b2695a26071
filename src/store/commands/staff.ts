import { ActionCreators as action } from '../actions'
import type { AppDispatch } from '../rootReducer'

/** Clocks the staff member on duty in or out, whichever `staffAttendanceClockState` says is next. */
export function clockInOrOut(dispatch: AppDispatch): void {
  dispatch(action.initiateStaffClockInClockOutEntryFunc())
}
