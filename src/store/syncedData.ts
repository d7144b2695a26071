/*
 * Keeps one slice of the store's state and the table of actions that may change it. An entry says
 * where the new value comes from: fields of the action, its payload, a fixed value, the flip of a
 * flag, or a small function. State starts at zero, empty, null or false, so a list alone can't
 * tell "nothing there" from "not yet read"; the retrieved flags have actions of their own for
 * that. Bills and payment methods both raise `synced`, and no entry lowers it. Starting a cash
 * count sets the drawer and clears the count and close attempt in one action, so no subscriber
 * sees them mixed.
 */
import type {
  AddOn,
  Attendance,
  Bill,
  CashDrawer,
  CashEntry,
  CashReport,
  Category,
  Discount,
  FloorPlan,
  ItemImage,
  KitchenCounter,
  MenuItem,
  OptionGroup,
  Order,
  PaymentMethod,
  Restaurant,
  RestaurantDevice,
  Role,
  StaffAccount,
  SubCategory,
  UserCoupon,
} from '../database/schema'
import { defineSlice } from './defineSlice'
import type { CloseAttempt, DenominationCount } from './records'

/**
 * The synced database as the screens see it: lists replaced whole whenever their collection changes, the flags of
 * the first sync, and the commands that the database carries out.
 */
export const syncedData = defineSlice(
  () => ({
    runningOrdersCount: 0,
    pastOrdersCount: 0,
    scheduleOrdersCount: 0,
    paidRunningOrdersCount: 0,
    unpaidRunningOrdersCount: 0,
    restaurantDetail: null as Restaurant | null,
    /** The order that was just accepted, or an empty record: its alert stops. */
    orderActionListenerInfo: {} as { order_id?: string; itr?: number; status?: string },
    orderList: [] as Order[],
    orderBillingList: [] as Bill[],
    menuItemsList: [] as MenuItem[],
    categoryList: [] as Category[],
    menuOptionGroupsList: [] as OptionGroup[],
    cashReportList: [] as CashReport[],
    userCouponList: [] as UserCoupon[],
    staffAttendanceList: [] as Attendance[],
    restaurantUserList: [] as StaffAccount[],
    rolePermissionList: [] as Role[],
    /** What the staff member on duty may do. */
    rolePermissions: [] as string[],
    kitchenCounterList: [] as KitchenCounter[],
    cashMgtList: [] as CashDrawer[],
    cashMgtEntryList: [] as CashEntry[],
    subCategoryList: [] as SubCategory[],
    paymentConfigList: [] as PaymentMethod[],
    closeCashierReportObject: null as CloseAttempt | null,
    /** The notes and coins counted so far; null before the first. */
    denominations: null as readonly DenominationCount[] | null,
    /** The drawer that those two are about, as it was when its count began; null for the count of a float. */
    countedDrawer: null as CashDrawer | null,
    restTableObject: null as FloorPlan | null,
    discountList: [] as Discount[],
    addOnsFlattenedList: [] as AddOn[],
    restaurantDevicesList: [] as RestaurantDevice[],
    restaurantDevicesSyncStatus: false,
    initiateRealmLogout: false,
    /** The first sync has delivered data. */
    synced: false,
    initiateCashMgtEntry: false,
    initiateDelCashMgtEntry: false,
    /** Tells other parts of the product that the bills are up to date; the app itself doesn't read it. */
    isWriteToRealm: false,
    isDeviceEntryUpdate: false,
    /** The order just made from the cart, which the order-taking screen waits for. */
    settleOrderID: '',
    savedOrderSeq: '0',
    savedOrderNo: '0',
    itemImageList: [] as ItemImage[],
    initiateVoidDishOrderBillingUpdate: false,
    initiateDeclineOrderBillingUpdate: false,
    isNewOrderPlaced: false,
    newCreatedOrderId: null as string | null,
    voidDishOrderDetailID: '',
    declineOrderDetailID: '',
    isRestaurantDeviceSchemaRetrieved: false,
    isSubCategoryListSchemaRetrieved: false,
    isCategoryListSchemaRetrieved: false,
    isDiscountListSchemaRetrieved: false,
    isOrderDetailListSchemaRetrieved: false,
    isOrderBillingListSchemaRetrieved: false,
    isStaffAttendanceListSchemaRetrieved: false,
  }),
  {
    SET_SPECIFIC_ORDERS_COUNT: {
      fields: [
        'runningOrdersCount',
        'pastOrdersCount',
        'scheduleOrdersCount',
        'paidRunningOrdersCount',
        'unpaidRunningOrdersCount',
      ],
      creator: 'setSpecificOrdersCount',
    },

    SET_RESTAURANT_DETAIL: { fields: ['restaurantDetail'], creator: 'setRestaurantDetail' },
    SET_ORDER_LIST: { fields: ['orderList'], creator: 'setOrderList' },
    SET_ORDER_BILLING_LIST: { fields: ['orderBillingList'], set: { synced: true }, creator: 'setOrderBillingList' },
    SET_MENU_ITEMS_LIST: { fields: ['menuItemsList'], creator: 'setMenuItemsList' },
    SET_CATEGORY_LIST: { fields: ['categoryList'], creator: 'setCategoryList' },
    SET_SUB_CATEGORY_LIST: { fields: ['subCategoryList'], creator: 'setSubCategoryList' },
    SET_MENU_OPTION_GROUPS_LIST: { fields: ['menuOptionGroupsList'], creator: 'setMenuOptionGroupsList' },
    SET_ADD_ONS_FLATTENED_LIST: { fields: ['addOnsFlattenedList'], creator: 'setAddOnsFlattenedList' },
    SET_ITEM_IMAGE_LIST: { fields: ['itemImageList'], creator: 'setItemImageList' },
    SET_KITCHEN_COUNTER_LIST: { fields: ['kitchenCounterList'], creator: 'setKitchenCounterList' },
    SET_REST_TABLE_OBJECT: { fields: ['restTableObject'], creator: 'setRestTableObject' },
    SET_DISCOUNT_LIST: { fields: ['discountList'], creator: 'setDiscountList' },
    SET_USER_COUPON_LIST: { fields: ['userCouponList'], creator: 'setUserCouponList' },
    SET_PAYMENT_CONFIG_LIST: { payload: 'paymentConfigList', set: { synced: true } },
    SET_CASH_REPORT_LIST: { fields: ['cashReportList'], creator: 'setCashReportList' },
    SET_CASH_MGT_LIST: { fields: ['cashMgtList'], creator: 'setCashMgtList' },
    SET_CASH_MGT_ENTRY_LIST: { fields: ['cashMgtEntryList'], creator: 'setCashMgtEntryList' },
    SET_RESTAURANT_USER_LIST: { fields: ['restaurantUserList'], creator: 'setRestaurantUserList' },
    SET_ROLE_PERMISSION_LIST: { payload: 'rolePermissionList' },
    SET_STAFF_ATTENDANCE_LIST: { fields: ['staffAttendanceList'], creator: 'setStaffAttendanceList' },
    SET_RESTAURANT_DEVICES_LIST: { fields: ['restaurantDevicesList'], creator: 'setRestaurantDevicesList' },
    SET_RESTAURANT_DEVICES_FETCH_FROM_REALM_STATUS: {
      fields: ['restaurantDevicesSyncStatus'],
      creator: 'setRestaurantDevicesFetchFromRealmStatus',
    },

    SET_RESTAURANT_DEVICE_SCHEMA_RETRIEVED_STATUS: {
      // Mapped by hand because the action and the state name the flag differently:
      // `isRestaurantDeviceSchemaRetrieveStatus` comes in, `isRestaurantDeviceSchemaRetrieved` is
      // stored. An action carrying true therefore yields `{ isRestaurantDeviceSchemaRetrieved:
      // true }`, and false lowers it again. The incoming name has to match the key that
      // `setRestaurantDeviceSchemaRetrieveStatus` puts on the action at the end of this module; an
      // action that lacked it would store undefined, which reads as "not retrieved". The entries
      // that follow need no function, since they name the state's own field.
      reduce: (action: { isRestaurantDeviceSchemaRetrieveStatus: boolean }) => ({
        isRestaurantDeviceSchemaRetrieved: action.isRestaurantDeviceSchemaRetrieveStatus,
      }),
    },
    SET_SUB_CATEGORY_LIST_SCHEMA_RETRIEVED_STATUS: {
      fields: ['isSubCategoryListSchemaRetrieved'],
      creator: 'setSubCategoryListSchemaRetrieveStatus',
    },
    SET_CATEGORY_LIST_SCHEMA_RETRIEVED_STATUS: {
      fields: ['isCategoryListSchemaRetrieved'],
      creator: 'setCategoryListSchemaRetrieveStatus',
    },
    SET_DISCOUNT_LIST_SCHEMA_RETRIEVED_STATUS: {
      fields: ['isDiscountListSchemaRetrieved'],
      creator: 'setDiscountListSchemaRetrieveStatus',
    },
    SET_ORDER_DETAIL_LIST_SCHEMA_RETRIEVED_STATUS: {
      fields: ['isOrderDetailListSchemaRetrieved'],
      creator: 'setOrderDetailListSchemaRetrieveStatus',
    },
    SET_ORDER_BILLING_LIST_SCHEMA_RETRIEVED_STATUS: {
      fields: ['isOrderBillingListSchemaRetrieved'],
      creator: 'setOrderBillingListSchemaRetrieveStatus',
    },
    SET_STAFF_ATTENDANCE_LIST_SCHEMA_RETRIEVED_STATUS: {
      fields: ['isStaffAttendanceListSchemaRetrieved'],
      creator: 'setStaffAttendanceListSchemaRetrieveStatus',
    },

    SET_ORDER_ACTION_LISTENER_INFO: { fields: ['orderActionListenerInfo'], creator: 'setOrderActionListenerInfo' },
    SET_NEW_ORDER_PLACED: {
      // The flag and the id arrive together under `payload` and are stored by one action, so no
      // subscriber can see the flag raised beside the id of an earlier order. Both are overwritten
      // each time: `{ isNewOrderPlaced: true, newCreatedOrderId: 'A7' }` announces order A7, and
      // taking that back needs false and null in the same payload, as a flag sent alone would
      // replace the id with undefined. The two are picked by name, so further keys in the payload
      // don't reach the state.
      reduce: ({ payload }: { payload: { isNewOrderPlaced: boolean; newCreatedOrderId: string | null } }) => ({
        isNewOrderPlaced: payload.isNewOrderPlaced,
        newCreatedOrderId: payload.newCreatedOrderId,
      }),
    },
    SET_ROLE_PERMISSION: { payload: 'rolePermissions' },
    SET_CLOSE_CASHIER_REPORT_OBJECT: { payload: 'closeCashierReportObject' },
    SET_DENOMINATIONS: { payload: 'denominations', creator: 'setDenominations' },
    START_CASH_COUNT: { payload: 'countedDrawer', set: { denominations: null, closeCashierReportObject: null } },
    WRITE_REALM_SUCCESS: { fields: ['isWriteToRealm'], creator: 'setIsWriteToRealm' },
    SET_DEVICE_ENTRY_UPDATE: { fields: ['isDeviceEntryUpdate'], creator: 'setIsDeviceEntryUpdate' },
    SET_SETTLE_ORDER_ID: { fields: ['settleOrderID'], creator: 'setSettleOrderID' },
    SET_SAVED_ORDER_SEQ: { fields: ['savedOrderSeq'], creator: 'setSavedOrderSeq' },
    SET_SAVED_ORDER_NO: { fields: ['savedOrderNo'], creator: 'setSavedOrderNo' },

    INITIATE_REALM_LOGOUT: { set: { initiateRealmLogout: true }, creator: 'initiateRealmLogoutFunc' },
    SET_INIT_CASH_MGT_ENTRY: { type: 'SET_INIT_CASH_MGT_ENT', payload: 'initiateCashMgtEntry' },
    SET_INIT_DEL_CASH_MGT_ENTRY: { payload: 'initiateDelCashMgtEntry' },
    VOID_DISH_ORDER_BILLING_UPDATE: {
      fields: ['voidDishOrderDetailID'],
      creator: 'voidDIshOrderBillingUpdate',
    },
    INITIATE_VOID_DISH_ORDER_BILLING_UPDATE: {
      toggle: 'initiateVoidDishOrderBillingUpdate',
      creator: 'initiateVoidDishOrderBillingFunc',
    },
    DECLINE_ORDER_BILLING_UPDATE: {
      fields: ['declineOrderDetailID'],
      creator: 'declineOrderBillingUpdate',
    },
    INITIATE_DECLINE_ORDER_BILLING_UPDATE: {
      toggle: 'initiateDeclineOrderBillingUpdate',
      creator: 'initiateDeclineOrderBillingFunc',
    },
  },
)

/**
 * The spread comes first, so a creator written out below it would win over one of the same name
 * from the table. The others go by the `creator` names given there, and callers depend on the
 * exact spelling, such as `voidDIshOrderBillingUpdate`; renaming one in the table renames it here.
 * Take action types from `syncedData.types` rather than typing the key as a string:
 * `SET_INIT_CASH_MGT_ENTRY`, for one, is given the differing type 'SET_INIT_CASH_MGT_ENT', so key
 * and type aren't interchangeable.
 */
export const SyncedDataActions = {
  ...syncedData.creators,
  // Written out because its action has to carry the key that the matching `reduce` reads, which
  // isn't the name of a state field. The parameter's name becomes that key through the shorthand
  // property, so renaming the parameter alone changes the action and the flag would be stored as
  // undefined. Called with true, it returns the type and `isRestaurantDeviceSchemaRetrieveStatus:
  // true`. It only builds the action: nothing changes until the caller dispatches it.
  setRestaurantDeviceSchemaRetrieveStatus: (isRestaurantDeviceSchemaRetrieveStatus: boolean) => ({
    type: syncedData.types.SET_RESTAURANT_DEVICE_SCHEMA_RETRIEVED_STATUS,
    isRestaurantDeviceSchemaRetrieveStatus,
  }),
}
