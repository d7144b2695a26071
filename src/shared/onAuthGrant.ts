import { dispatchPermissions, type Permission } from '../access/permissions'
import type { AppDispatch } from '../store'
import { setPopupVisible } from '../store/popup'

type StaffMember = Parameters<typeof dispatchPermissions>[2]

/**
 * Whether a guarded action may go ahead now. If not, a manager is asked for a PIN; the caller parks the action with
 * `ACTION_AFTER_AUTH` and does it once `isAuthForAction` says so. Where staff don't log in with PINs, all may do all.
 */
export function onAuthGrant(
  dispatch: AppDispatch,
  staff: StaffMember,
  permissions: readonly string[],
  permission: Permission,
  isLockEnabled: boolean | null | undefined,
): boolean {
  const isPermitted = checkPermission(dispatch, staff, permissions, permission)
  if (!isLockEnabled || isPermitted) return true
  dispatch(setPopupVisible('authenticationVisible', true))
  return false
}

function checkPermission(
  dispatch: AppDispatch,
  staff: StaffMember,
  permissions: readonly string[],
  permission: Permission,
): boolean {
  dispatchPermissions(dispatch, permissions, staff)
  return permissions.includes(permission)
}
