import { isStaffHere, withPermissions } from '../access/staffPin'
import { ActionTypes, follow, type AppStore } from '../store'

/** What the back office grants or takes away holds for the staff member on duty at once, not from their next PIN. */
export function followPermissions(store: AppStore): () => void {
  return follow(
    store,
    ({ dashboard, realmReducer: { restaurantUserList, rolePermissionList } }) => [
      restaurantUserList.find(({ _id }) => _id === dashboard.staffDetails?._id),
      rolePermissionList,
      restaurantUserList.length > 0,
    ],
    ([member, roles, isKnown]) => {
      const { user, dashboard } = store.getState()
      if (!dashboard.staffDetails || !isKnown || roles.length === 0) return
      const isStaff = member && isStaffHere(member, user.loggedInUser_Details, user.loggedInHQ_ID)
      const permissions = isStaff ? withPermissions(member, user.loggedInUser_Details, roles).permissions : []
      // An administrator needs no role for a grant.
      const dismissed = { ...dashboard.staffDetails, is_admin: 0, is_hq_admin: 0, status: 0 }
      if (!isStaff) store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: dismissed })
      store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION, payload: [...permissions] })
    },
  )
}
