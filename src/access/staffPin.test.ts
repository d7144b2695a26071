/*
 * Checks whom a PIN lets in, with which permissions, and who passes as a manager. The helpers
 * build staff and roles that fit restaurant '12' of group 'hq', and each test changes just the
 * fields it is about. `check` then passes them to `getStaffCredentials` with the PIN 0471, unless
 * a test gives another.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { applySettings } from '../common/config'
import { encrypt, signPin } from '../common/pinCipher'
import { restaurant_user, role_permission, type StaffAccount } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { staffPermissionsArr } from './permissions'
import { getStaffCredentials } from './staffPin'

// `encrypt` and `signPin` need these settings, so PINs can be enciphered only once this has run.
beforeAll(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  applySettings({
    jwtEncryptionKey: 'k'.repeat(32),
    jwtEncryptionKeyIV: 'v'.repeat(16),
    ENCRYPTION_SECRET: 's'.repeat(69),
  })
})

const here = { restaurant_id: '12' }
/**
 * By default a member passes `isStaffHere` but holds no PIN, so a refusal in the cases below comes
 * from the field that was changed.
 */
const member = (fields: Partial<StaffAccount>) =>
  newRecord(restaurant_user, { status: 1, hq_id: 'hq', restaurant_id: '12', restaurant_ids: ['12'], ...fields })
const role = (name: string, permissions: string[], outlets: object = { all_outlets: 1 }) =>
  newRecord(role_permission, { role: name, permissions, ...outlets })

/**
 * The waiter of outlet '99' stands first on purpose. A search by name alone would stop there and
 * lose CAN_TABLE_TRANSFER.
 */
const roles = [
  role('waiter', ['CAN_ADD_ITEM_TO_ORDER'], { restaurant_ids: ['99'] }),
  role('waiter', ['CAN_ADD_ITEM_TO_ORDER', 'CAN_TABLE_TRANSFER'], { restaurant_ids: ['12'] }),
  role('manager', ['CAN_TABLE_TRANSFER', 'CAN_REVERT_ORDER']),
]
/**
 * The PIN is given as digits, as from a number pad. They are joined to '0471', so the leading zero
 * counts.
 */
const check = (staff: StaffAccount[], managerOnly = false, pin: string | number[] = [0, 4, 7, 1], hqId = 'hq') =>
  getStaffCredentials(staff, hqId, here, pin, roles, managerOnly)

/**
 * `fields` is a function because the table is built while tests are collected, before `beforeAll`
 * has set the keys.
 */
type Case = [whose: string, isIn: boolean, fields: () => Partial<StaffAccount>]

// The member with the sister outlet's signed PIN still lists '12' in `restaurant_ids`, so what
// refuses them is the comparison of `restaurant_id` for signed PINs. An encrypted PIN has no such
// condition.
test.each<Case>([
  ['their own PIN', true, () => ({ staff_cred: encrypt('0471') })],
  ["an administrator's PIN", true, () => ({ admin_cred: encrypt('0471') })],
  ['a PIN that the back office signed', true, () => ({ admin_cred: signPin('0471') })],
  ['one signed for a sister outlet', false, () => ({ admin_cred: signPin('0471'), restaurant_id: '99' })],
  ['somebody who left', false, () => ({ staff_cred: encrypt('0471'), status: 2 })],
  ["another group's staff", false, () => ({ staff_cred: encrypt('0471'), hq_id: 'other' })],
  ["another outlet's staff", false, () => ({ staff_cred: encrypt('0471'), restaurant_ids: ['99'] })],
  ['staff of every outlet', true, () => ({ staff_cred: encrypt('0471'), restaurant_ids: [], all_outlets: 1 })],
])('%s opens the screen: %s', (_, isIn, fields) => {
  expect(check([member(fields())]) !== null).toBe(isIn)
})

test('of two with the same PIN the first in the list is meant', () => {
  const [first, second] = ['Ana', 'Budi'].map((user_name) => member({ user_name, staff_cred: encrypt('0471') }))
  expect(check([first, second])?.user_name).toBe('Ana')
  // The same digits in another order are another PIN. In the next line an empty group id ends the
  // search before any PIN is compared.
  expect(check([first], false, '4710')).toBeNull()
  expect(check([first], false, '0471', '')).toBeNull()
})

test('roles add up; administrators get the full grant, whatever their roles say', () => {
  const staff_cred = encrypt('0471')
  const grantOf = (fields: Partial<StaffAccount>) => {
    const { user_role, permissions } = check([member({ staff_cred, ...fields })])!
    return [user_role, permissions]
  }
  // The waiter gives the first two and the manager adds the third; CAN_TABLE_TRANSFER, held by
  // both, appears once. The unknown role adds nothing and causes no failure.
  const union = ['CAN_ADD_ITEM_TO_ORDER', 'CAN_TABLE_TRANSFER', 'CAN_REVERT_ORDER']
  expect(grantOf({ user_role: 'x', user_roles: ['waiter', 'unknown', 'manager'] })).toEqual(['x', union])
  expect(grantOf({})).toEqual([null, []])
  // With both flags set, the group's administrator wins, because `withPermissions` tests
  // `is_hq_admin` first.
  expect(grantOf({ is_hq_admin: 1, is_admin: 1, user_roles: ['waiter'] })).toEqual([
    'rest_hq_admin',
    staffPermissionsArr,
  ])
  expect(grantOf({ is_admin: 1 })).toEqual(['rest_admin', staffPermissionsArr])
  expect(grantOf({ user_type: 'MM' })).toEqual(['rest_admin', staffPermissionsArr])
})

test('a manager is an administrator or holds the role of a manager or owner', () => {
  const staff_cred = encrypt('0471')
  expect(check([member({ staff_cred, user_roles: ['waiter'] })], true)).toBeNull()
  expect(check([member({ staff_cred, user_roles: ['waiter', 'manager'] })], true)).not.toBeNull()
  expect(check([member({ staff_cred, user_roles: ['owner'] })], true)).not.toBeNull()
  // This member has no roles at all. They pass because `withPermissions` has already set
  // `user_role`, which the manager check reads.
  expect(check([member({ staff_cred, is_admin: 1 })], true)).not.toBeNull()
})
