/*
 * Writes the sample's staff into the records: a permission list for each role, a user for each
 * person in the plan, and attendance for those on duty. `addStaff` and `clockIn` must get the same
 * staff in the same order, because a person's id comes from their place in the list. Roles are
 * joined by name: users carry it in `user_roles`, and the login looks up the permissions by it.
 */
import { encrypt, signPin } from '../../src/common/pinCipher'
import { newUuid } from '../../src/common/randomText'
import { getDateTimeInFormat } from '../../src/common/time'
import { restaurant_user, role_permission, staff_attendance } from '../../src/database/schema'
import type { Records } from './records'

export interface StaffPlan {
  name: string
  role: Role
  pin: string
  gender: 'male' | 'female'
  /** Hours ago that they clocked in today; those without it are off duty. */
  since?: number
}

/**
 * Taken from the keys of `roles`, so that a plan can't name a role without a permission list.
 */
export type Role = keyof typeof roles

interface Employer {
  id: string
  hq_id: string
  staff: StaffPlan[]
}

/**
 * For a house with id `12` the first person is `128001` and the tenth `128010`. Reordering the
 * staff gives people other ids.
 */
export const staffId = ({ id }: Employer, index: number) => `${id}8${String(index + 1).padStart(3, '0')}`

/** The first one owns the restaurant: the devices are logged in as theirs. */
export function addStaff(records: Records, house: Employer, at: number): void {
  const { id: restaurant_id, hq_id, staff } = house
  // Roles that nobody in the plan has are written as well, so staff can be given them later.
  for (const [role, permissions] of Object.entries(roles)) {
    records.add(role_permission, at, { role, role_name: role, permissions, all_outlets: 1, hq_id, status: 1 })
  }
  for (const [index, { name, role, pin, gender }] of staff.entries()) {
    // The place in the list decides this, not the role: the first person gets type `MM`, the admin
    // flag and a signed PIN in `admin_cred`, while the others get an encrypted one in
    // `staff_cred`.
    const isOwner = index === 0
    records.add(restaurant_user, at, {
      user_id: staffId(house, index),
      user_name: name,
      user_type: isOwner ? 'MM' : 'staff',
      status: 1,
      hq_id,
      restaurant_id,
      all_outlets: 0,
      restaurant_ids: [restaurant_id],
      ...(isOwner ? { admin_cred: signPin(pin) } : { staff_cred: encrypt(pin) }),
      is_hq_admin: 0,
      is_admin: isOwner ? 1 : 0,
      user_roles: [role],
      user_role: role,
      designation: role,
      gender,
    })
  }
}

export function clockIn(records: Records, house: Employer, now: number, dayStart: number): void {
  for (const [index, { role, since }] of house.staff.entries()) {
    // Compared with undefined, because 0 is a valid value: it means clocked in just now.
    if (since === undefined) continue
    // With `since` 2.5 the start lies 9000 seconds before `now`, but no earlier than the start of
    // the day. Shortly after opening, the staff would otherwise have clocked in on the day before.
    const start_epoch = Math.max(now - Math.round(since * 3600), dayStart)
    records.add(staff_attendance, start_epoch, {
      id: newUuid(),
      hq_id: house.hq_id,
      restaurant_id: house.id,
      user_id: staffId(house, index),
      user_type: index === 0 ? 'MM' : 'staff',
      user_roles: [role],
      clock_in: 1,
      clock_out: 0,
      start_epoch,
      date: localDay(start_epoch),
      type: 1,
    })
  }
}

/** The device's calendar day, "YYYY-MM-DD". */
export const localDay = (seconds: number) => getDateTimeInFormat(seconds * 1000, 'YYYY-MM-DD')

/**
 * The lists build on one another: a permission added here also reaches cashier, manager and owner.
 * Only the kitchen has a list of its own.
 */
const waiter = [
  'CAN_ADD_ITEM_TO_ORDER',
  'CAN_TABLE_TRANSFER',
  'CAN_VIEW_MENU_ITEM',
  'CAN_VIEW_TABLE_SERVICE',
  'CAN_TAKE_ACTION_TABLE_SERVICE',
  'CAN_MARK_ORDER_COMPLETE',
]
const cashier = [
  ...waiter,
  'CAN_SETTLE_OR_MERGE_BILL',
  'CAN_OPEN_CASHIER',
  'CAN_CASH_IN',
  'CAN_DRAWER_KICK',
  'CAN_VIEW_REPORT',
  'CAN_VIEW_PROMOTION',
]
const manager = [
  ...cashier,
  'CAN_VOID_ITEM_FROM_ORDER',
  'CAN_DECLINE_ORDER',
  'CAN_DELETE_ORDER',
  'CAN_REVERT_ORDER',
  'CAN_ADD_DISCOUNT_TO_ORDER',
  'CAN_CLOSE_CASHIER',
  'CAN_CASH_OUT',
  'CAN_ISSUE_REFUND',
  'CAN_GENERATE_EOD',
  'CAN_DOWNLOAD_REPORTS',
  'CAN_EDIT_MENU_ITEM',
  'CAN_CHANGE_MENU_ITEM_VISIBILITY',
  'CAN_CHANGE_MENU_ITEM_AVAILABILITY',
  'CAN_VIEW_STAFF_ATTENDANCE_STATUS',
  'CAN_CHANGE_STAFF_ATTENDANCE_STATUS',
  'CAN_VIEW_PRINTER_SETTINGS',
  'CAN_EDIT_PRINTER_SETTINGS',
  'CAN_VIEW_TABLE_SETTINGS',
  'CAN_EDIT_TABLE_SETTINGS',
  'CAN_MODIFY_TABLE_RESERVATION',
]

const roles = {
  owner: [
    ...manager,
    'CAN_VIEW_RESTAURANT_DETAILS',
    'CAN_EDIT_RESTAURANT_DETAILS',
    'CAN_VIEW_RESTAURANT_ANALYTICS',
    'CAN_VIEW_STAFF_SETTINGS',
    'CAN_EDIT_STAFF_SETTINGS',
  ],
  manager,
  cashier,
  waiter,
  kitchen: ['CAN_VIEW_MENU_ITEM', 'CAN_CHANGE_MENU_ITEM_AVAILABILITY'],
}
