/** Who works at the restaurant, what they may do and when they were there. Times are unix seconds. */
import { collection, embedded, embeddedType, list, type RecordOf } from './kinds'

/**
 * Derived from the collection below, so a field added to or dropped from `restaurant_user` changes
 * this type with no second edit.
 */
export type StaffAccount = RecordOf<typeof restaurant_user>
export type Role = RecordOf<typeof role_permission>
/**
 * In a record made by `conform`, a `clock_out` that isn't set is null, while a 0 stays 0; compare
 * with null to tell them apart.
 */
export type Attendance = RecordOf<typeof staff_attendance>

/**
 * Shared by all the weekday types below, current and past, so a field added here reaches every one
 * of them. `as const` keeps 'int' a literal type; widened to string, it would no longer say which
 * kind the field is.
 */
const workingHours = { start: 'int', end: 'int' } as const

/**
 * The weekday types have the same fields and differ only in name. The name tells in a complaint
 * which day was wrong: a start of 9.5 gives "restaurant_user_work_timings_monday.start takes int,
 * not 9.5".
 */
export const restaurant_user_work_timings_mondaySchema = embeddedType(
  'restaurant_user_work_timings_monday',
  workingHours,
)
export const restaurant_user_work_timings_tuesdaySchema = embeddedType(
  'restaurant_user_work_timings_tuesday',
  workingHours,
)
export const restaurant_user_work_timings_wednesdaySchema = embeddedType(
  'restaurant_user_work_timings_wednesday',
  workingHours,
)
export const restaurant_user_work_timings_thursdaySchema = embeddedType(
  'restaurant_user_work_timings_thursday',
  workingHours,
)
export const restaurant_user_work_timings_fridaySchema = embeddedType(
  'restaurant_user_work_timings_friday',
  workingHours,
)
export const restaurant_user_work_timings_saturdaySchema = embeddedType(
  'restaurant_user_work_timings_saturday',
  workingHours,
)
export const restaurant_user_work_timings_sundaySchema = embeddedType(
  'restaurant_user_work_timings_sunday',
  workingHours,
)

/**
 * Each day is a list, so a split day fits as two entries. A day that isn't given becomes an empty
 * list, not null, and can be looped over directly; `valid_from` does become null. The day types
 * must stand above this one, because these constants are read while the module loads.
 */
export const restaurant_user_work_timingsSchema = embeddedType('restaurant_user_work_timings', {
  valid_from: 'int',
  monday: list(restaurant_user_work_timings_mondaySchema, null),
  tuesday: list(restaurant_user_work_timings_tuesdaySchema, null),
  wednesday: list(restaurant_user_work_timings_wednesdaySchema, null),
  thursday: list(restaurant_user_work_timings_thursdaySchema, null),
  friday: list(restaurant_user_work_timings_fridaySchema, null),
  saturday: list(restaurant_user_work_timings_saturdaySchema, null),
  sunday: list(restaurant_user_work_timings_sundaySchema, null),
})

export const restaurant_user_history_work_timings_mondaySchema = embeddedType(
  'restaurant_user_history_work_timings_monday',
  workingHours,
)
export const restaurant_user_history_work_timings_tuesdaySchema = embeddedType(
  'restaurant_user_history_work_timings_tuesday',
  workingHours,
)
export const restaurant_user_history_work_timings_wednesdaySchema = embeddedType(
  'restaurant_user_history_work_timings_wednesday',
  workingHours,
)
export const restaurant_user_history_work_timings_thursdaySchema = embeddedType(
  'restaurant_user_history_work_timings_thursday',
  workingHours,
)
export const restaurant_user_history_work_timings_fridaySchema = embeddedType(
  'restaurant_user_history_work_timings_friday',
  workingHours,
)
export const restaurant_user_history_work_timings_saturdaySchema = embeddedType(
  'restaurant_user_history_work_timings_saturday',
  workingHours,
)
export const restaurant_user_history_work_timings_sundaySchema = embeddedType(
  'restaurant_user_history_work_timings_sunday',
  workingHours,
)

/**
 * Unlike the current hours, a past set has both ends of its validity. `conform` checks each end by
 * itself as a whole number and doesn't compare them.
 */
export const restaurant_user_history_work_timingsSchema = embeddedType('restaurant_user_history_work_timings', {
  valid_from: 'int',
  valid_to: 'int',
  monday: list(restaurant_user_history_work_timings_mondaySchema, null),
  tuesday: list(restaurant_user_history_work_timings_tuesdaySchema, null),
  wednesday: list(restaurant_user_history_work_timings_wednesdaySchema, null),
  thursday: list(restaurant_user_history_work_timings_thursdaySchema, null),
  friday: list(restaurant_user_history_work_timings_fridaySchema, null),
  saturday: list(restaurant_user_history_work_timings_saturdaySchema, null),
  sunday: list(restaurant_user_history_work_timings_sundaySchema, null),
})

/**
 * An account without history has null here, one with an empty history has a record with an empty
 * `work_timings`; readers must handle both.
 */
export const restaurant_user_historySchema = embeddedType('restaurant_user_history', {
  work_timings: list(restaurant_user_history_work_timingsSchema, null),
})

/**
 * Flags such as `all_outlets` and `is_admin` are whole numbers: `conform` refuses `true`, which
 * leaves the field null or throws under `strict`. `user_roles` and `user_role` are separate
 * fields, and neither is filled from the other.
 */
export const restaurant_user = collection('restaurant_user', {
  user_id: 'string',
  user_name: 'string',
  user_type: 'string', // "MM" may do everything
  status: 'int',
  hq_id: 'string',
  restaurant_id: 'string',
  all_outlets: 'int',
  restaurant_ids: list('string'),
  admin_cred: 'string',
  staff_cred: 'string',
  is_hq_admin: 'int',
  is_admin: 'int',
  user_roles: list('string'),
  user_role: 'string',

  // the server's secrets, never read
  password_hash: 'string',
  token: 'string',
  last_reset_token: 'string',
  inv_cred: 'string',
  refresh_token: 'int',
  token_expiry: 'int',

  // carried
  login_email: 'string',
  login_phone: 'string',
  dial_code: 'string',
  designation: 'string',
  employee_id: 'string',
  gender: 'string',
  image_url: 'string',
  restaurant_name: 'string',
  kitchen_counters: list('string'),
  tables: list('string'),
  creation_timestamp: 'int',
  modified_at: 'int',
  work_timings: embedded(restaurant_user_work_timingsSchema),
  history: embedded(restaurant_user_historySchema),
})

/**
 * Null entries are dropped from the text lists and the rest keep their order, duplicates included:
 * ["a", null, "a"] becomes ["a", "a"]. A missing `restaurant_ids` and an empty one look the same
 * afterwards.
 */
export const role_permission = collection('role_permission', {
  role: 'string',
  permissions: list('string'),
  all_outlets: 'int',
  restaurant_ids: list('string'),
  hq_id: 'string',

  // carried
  id: 'string',
  role_name: 'string',
  status: 'int',
  type: 'int',
  created_at: 'int',
  modified_at: 'int',
  hq_access: 'double',
  pos_access: 'double',
  user_ids: list('string'),
})

/**
 * When an attendance record is edited, shifts that are still the same objects are kept unchecked,
 * even at another position in the list. Records are frozen, so change a shift by putting a new
 * object in its place.
 */
export const staff_attendance_shiftsSchema = embeddedType('staff_attendance_shifts', {
  start: 'int',
  end: 'int',
  present: 'int',
})

/** One stay from clock-in to clock-out. */
export const staff_attendance = collection('staff_attendance', {
  id: 'string',
  hq_id: 'string',
  restaurant_id: 'string',
  user_id: 'string',
  user_type: 'string',
  user_roles: list('string'),
  clock_in: 'int',
  clock_out: 'int',
  start_epoch: 'int',
  end_epoch: 'int',
  duration: 'int', // seconds
  date: 'string', // local day of the clock-in, "YYYY-MM-DD"
  type: 'int', // 1 for clock records

  // carried
  user_role: 'string',
  day: 'string',
  epoch: 'int',
  shifts: list(staff_attendance_shiftsSchema, null),
})
