import { log } from '../common/log'
import { encrypt, signPin } from '../common/pinCipher'
import type { Role as RoleRecord, StaffAccount } from '../database/schema'
import type { UserDetails } from '../store'
import { Role, staffPermissionsArr } from './permissions'

/** As typed on a number pad, or joined to a text. */
export type Pin = string | readonly number[]

/** Somebody whose PIN was accepted, with what they may do at this restaurant. */
export type StaffOnDuty = StaffAccount & { readonly permissions: readonly string[] }

/** Finds whom a PIN belongs to. With `managerOnly`, nobody but managers, owners and administrators will do. */
export function getStaffCredentials(
  staff: readonly StaffAccount[],
  hqId: string | number,
  user: UserDetails,
  pin: Pin,
  roles: readonly RoleRecord[],
  managerOnly = false,
): StaffOnDuty | null {
  if (!hqId) return null
  const enciphered = encipher(pin)
  const owner = staff.find((member) => verifiedEnteredPin(member, user, hqId, enciphered))
  if (!owner) return null
  const onDuty = withPermissions(owner, user, roles)
  if (!managerOnly || isManager(onDuty)) return onDuty
  log('manager/owner role is not defined')
  return null
}

/** The two forms in which a PIN may be stored. Making them costs more than comparing them with all staff. */
function encipher(pin: Pin) {
  const text = typeof pin === 'string' ? pin : pin.join('')
  return { encrypted: encrypt(text), signed: signPin(text) }
}

function verifiedEnteredPin(
  member: StaffAccount,
  user: UserDetails,
  hqId: string | number,
  { encrypted, signed }: ReturnType<typeof encipher>,
): boolean {
  const isOwn =
    member.admin_cred === encrypted ||
    member.staff_cred === encrypted ||
    (member.admin_cred === signed && member.restaurant_id === user.restaurant_id)
  return isOwn && isStaffHere(member, user, hqId)
}

export const isStaffHere = (member: StaffAccount, user: UserDetails, hqId: string | number): boolean =>
  member.status === 1 && member.hq_id === hqId && worksAt(member, user)

/** What a staff member may do at this restaurant, for whoever is on duty without having typed a PIN. */
export function withPermissions(member: StaffAccount, user: UserDetails, roles: readonly RoleRecord[]): StaffOnDuty {
  if (member.is_hq_admin === 1) return { ...member, user_role: Role.RS_HQ_ADMIN, permissions: staffPermissionsArr }
  if (member.is_admin === 1 || member.user_type === 'MM') {
    return { ...member, user_role: Role.RS_ADMIN, permissions: staffPermissionsArr }
  }
  return { ...member, permissions: combinePermissionsAsPerRole(member.user_roles, user.restaurant_id, roles) }
}

/** What somebody's roles allow at one restaurant, taken together. */
function combinePermissionsAsPerRole(
  names: readonly string[],
  restaurantId: UserDetails['restaurant_id'],
  roles: readonly RoleRecord[],
): string[] {
  const here = { restaurant_id: restaurantId }
  const held = names.map((name) => roles.find((record) => record.role === name && worksAt(record, here)))
  return [...new Set(held.flatMap((record) => record?.permissions ?? []))]
}

function worksAt(record: StaffAccount | RoleRecord, { restaurant_id }: UserDetails): boolean {
  return record.all_outlets === 1 || record.restaurant_ids.includes(restaurant_id as string)
}

function isManager({ user_role, user_roles }: StaffOnDuty): boolean {
  const isAdministrator = user_role === Role.RS_HQ_ADMIN || user_role === Role.RS_ADMIN
  return isAdministrator || user_roles.includes('manager') || user_roles.includes('owner')
}
