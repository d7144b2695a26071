/*
 * Subscribes to the realm's record types and dispatches each result to the store, so screens read
 * plain lists and never query the database themselves. Every follow call registers one listener
 * and keeps its removal for the returned clean-up. Some listeners also raise flags that tell that
 * a type has been retrieved, even when its list is empty. Data flows one way: nothing here writes
 * to the realm.
 */
import { ActionCreators, ActionTypes, type AppStore, type RootState } from '../store'
import type { Query, Row } from './engine/query'
import type { Realm } from './engine/realm'
import type { Changes } from './engine/results'
import * as schema from './schema'
import type { RecordType } from './schema'

/** Keeps the store's lists equal to the database, from now until the returned function is called. */
export function mirrorRealm(realm: Realm, { dispatch, getState }: AppStore, restaurantId: string): () => void {
  // Collects one removal per listener; the returned function runs them all, and after that the
  // store keeps its last lists.
  const removals: (() => void)[] = []
  // Records are frozen and shared, so a list goes into the store as it is.
  const follow = <T extends RecordType>(
    type: T,
    query: Query<T>,
    publish: (records: Row<T>[], changes: Changes) => void,
  ) =>
    removals.push(realm.objects(type, query).addListener((records, changes) => publish(records as Row<T>[], changes)))
  const raise = (
    flag: keyof RootState['realmReducer'],
    creator: (isRaised: boolean) => Parameters<typeof dispatch>[0],
  ) => {
    // Reads the state afresh on each call, so a flag that is up already costs no further dispatch,
    // and one that was reset meanwhile is raised again with the next change.
    if (!getState().realmReducer[flag]) dispatch(creator(true))
  }

  // Dispatches record by record, so without a restaurant record the store keeps what it had.
  follow(schema.rd, {}, (records) => {
    for (const record of records) dispatch(ActionCreators.setRestaurantDetail(record))
  })
  follow(schema.category, { where: { status: [1, 8] }, sort: 'priority' }, (records) => {
    raise('isCategoryListSchemaRetrieved', ActionCreators.setCategoryListSchemaRetrieveStatus)
    dispatch(ActionCreators.setCategoryList(records))
  })
  follow(schema.role_permission, {}, (payload) => dispatch({ type: ActionTypes.SET_ROLE_PERMISSION_LIST, payload }))
  follow(schema.payment_config, {}, (payload) => dispatch({ type: ActionTypes.SET_PAYMENT_CONFIG_LIST, payload }))
  follow(schema.sub_category, {}, (records) => {
    raise('isSubCategoryListSchemaRetrieved', ActionCreators.setSubCategoryListSchemaRetrieveStatus)
    dispatch(ActionCreators.setSubCategoryList(records))
  })
  follow(schema.menu_items, { where: { status: [1, 7, 8] }, sort: 'priority' }, (records) =>
    dispatch(ActionCreators.setMenuItemsList(records)),
  )
  follow(schema.add_ons_flat, {}, (records) => dispatch(ActionCreators.setAddOnsFlattenedList(records)))
  follow(schema.kitchen_counter, {}, (records) => dispatch(ActionCreators.setKitchenCounterList(records)))
  follow(schema.mog_flat, {}, (records) => dispatch(ActionCreators.setMenuOptionGroupsList(records)))
  follow(schema.restaurant_user, {}, (records) => dispatch(ActionCreators.setRestaurantUserList(records)))
  follow(schema.staff_attendance, {}, (records) => {
    raise('isStaffAttendanceListSchemaRetrieved', ActionCreators.setStaffAttendanceListSchemaRetrieveStatus)
    dispatch(ActionCreators.setStaffAttendanceList(records))
  })
  follow(schema.restaurant_device, {}, (records) => {
    // The list goes in before the two flags, so whoever reacts to them finds the devices in the
    // store.
    dispatch(ActionCreators.setRestaurantDevicesList(records))
    raise('isRestaurantDeviceSchemaRetrieved', ActionCreators.setRestaurantDeviceSchemaRetrieveStatus)
    raise('restaurantDevicesSyncStatus', ActionCreators.setRestaurantDevicesFetchFromRealmStatus)
  })
  // Only the first plan is used. Without one the store gets null, not an empty plan.
  follow(schema.table, {}, ([plan]) => {
    dispatch(ActionCreators.setRestTableObject(plan ? withoutClosedTables(plan) : null))
  })
  follow(schema.discount, {}, (records) => {
    raise('isDiscountListSchemaRetrieved', ActionCreators.setDiscountListSchemaRetrieveStatus)
    // Compares with 0 and not for truth, so that a discount without a status stays in the list.
    dispatch(ActionCreators.setDiscountList(records.filter(({ status }) => status !== 0)))
  })
  follow(schema.item_image, {}, (records) => dispatch(ActionCreators.setItemImageList(records)))
  follow(schema.cash_report, {}, (records) => dispatch(ActionCreators.setCashReportList(records)))
  follow(schema.user_coupon, {}, (records) => dispatch(ActionCreators.setUserCouponList(records)))

  const ofRestaurant = { restaurant_id: restaurantId }
  const newestFirst = { where: ofRestaurant, sort: 'created_at', descending: true } as const
  // The insertions are positions in the sorted list, so the new order is found wherever its
  // creation time puts it. One insertion gives its order_id; two or more give null and announce
  // nothing.
  follow(schema.order_detail, newestFirst, (orders, { insertions, deletions }) => {
    raise('isOrderDetailListSchemaRetrieved', ActionCreators.setOrderDetailListSchemaRetrieveStatus)
    // Several at once are a device catching up, not a guest who waits.
    const newCreatedOrderId = insertions.length === 1 ? orders[insertions[0]].order_id : null
    if (newCreatedOrderId) {
      dispatch({ type: ActionTypes.SET_NEW_ORDER_PLACED, payload: { isNewOrderPlaced: true, newCreatedOrderId } })
    }
    // An empty list is published only if something was deleted. On a first, empty result the
    // store's list stays untouched, but when the last order goes, the screens have to lose it too.
    if (orders.length || deletions.length) dispatch(ActionCreators.setOrderList(orders))
  })
  follow(schema.order_billing, { where: ofRestaurant }, (bills) => {
    raise('isOrderBillingListSchemaRetrieved', ActionCreators.setOrderBillingListSchemaRetrieveStatus)
    dispatch(ActionCreators.setOrderBillingList(bills))
    // Raised only once the bills are in the store, and like the other flags also when there are
    // none.
    raise('isWriteToRealm', ActionCreators.setIsWriteToRealm)
  })
  follow(schema.cash_mgt, {}, (records) => dispatch(ActionCreators.setCashMgtList(records)))
  follow(schema.cash_mgt_entry, {}, (records) => dispatch(ActionCreators.setCashMgtEntryList(records)))

  return () => {
    for (const remove of removals) remove()
  }
}

/**
 * Builds a new plan because records are frozen. Tables and floors follow the same rule: of the
 * statuses 1, null and 2, the first two stay.
 */
function withoutClosedTables(plan: schema.FloorPlan): schema.FloorPlan {
  const isOpen = ({ status }: { status: number | null }) => status === 1 || status === null
  return { ...plan, tables: plan.tables.filter(isOpen), floors: plan.floors.filter(isOpen) }
}
