import { useEffect } from 'react'
import { withPermissions } from '../access/staffPin'
import { ActionTypes, useAppSelector, useAppStore } from '../store'

/** What the back office grants or takes away holds for the staff member on duty at once, not from their next PIN. */
export function usePermissionsOnDuty(): void {
  const store = useAppStore()
  const roles = useAppSelector(({ realmReducer }) => realmReducer.rolePermissionList)
  const member = useAppSelector(({ dashboard, realmReducer }) =>
    realmReducer.restaurantUserList.find(({ _id }) => _id === dashboard.staffDetails?._id),
  )
  useEffect(() => {
    if (!member || roles.length === 0) return
    const { permissions } = withPermissions(member, store.getState().user.loggedInUser_Details, roles)
    store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION, payload: [...permissions] })
  }, [store, member, roles])
}
