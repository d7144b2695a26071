import { AppConstants } from '../common/appConstants'
import type {
  Attendance,
  Bill,
  BillingCounter,
  CartItem,
  Order,
  OrderItem,
  PaymentMethod,
  StaffAccount,
} from '../database/schema'
import { defineSlice } from './defineSlice'
import { popup, type PopupFlag } from './popup'
import type { ActivePrinter, DelayPrintOrder, OrderTypeEntry, RefundOptions } from './records'

/** What the staff member at this device is doing, and the commands that change an existing order. */
export const dashboard = defineSlice(
  () => ({
    filter: 'invoice',
    orderTab: AppConstants.RUNNING_TAB as string,
    selectedOrderId: null as string | null,
    /** From settling in the order-taking screen until the payment screen closes. */
    isOrderUnderPaymentProcess: false,
    isLastActiveIntervalUpdate: false,
    selectedOrderDetail: null as Order | null,
    selectedOrderBill: null as Bill | null,
    /** The order that each open popup was opened for. */
    popupOrderIds: {} as { [Flag in PopupFlag]?: string | null },
    selectedItemId: null as string | null,
    selectOrderTypeObject: null as OrderTypeEntry | null,
    /** Tells other parts of the product that a payment is stored; the app itself doesn't read it. */
    paymentSuccess: false,
    lockScreenEnabled: false,
    /** Tells other parts of the product what was paid of merged bills; the app itself doesn't read it. */
    mergePaidBalance: null as number | null,
    paymentMethod: null as PaymentMethod | null,
    deletingPaymentId: null as string | null,
    mergeBillIds: [] as string[],
    mergeBillRecords: [] as Bill[],
    mergeBillDetailsRecords: [] as Order[],
    initiatePaymentDeletion: false,
    initiatePaymentAddition: false,
    staffAttendanceLastRecord: null as Attendance | null,
    /** True: the next entry clocks in; false or null: it clocks out. */
    staffAttendanceClockState: true as boolean | null,
    /** Share of the first download, 0 to 1. */
    syncProgress: 0,
    /** When this device last heard that an old copy of the server's data was put back, in seconds. */
    serverPutBackAt: null as number | null,
    /** Above 0 still to be collected, else to be returned. */
    cashRemaining: null as number | null,
    staffDetails: null as StaffAccount | null,

    initiateRemoveAddServicePackageCharge: false,
    initiateStaffClockInClockOutEntry: false,
    staffAttendanceWriteSuccess: false,
    removeAddServiceChargeOrderDetailId: '',
    removeOrAddServiceCharge: 0,
    removeOrAddPackagingCharge: 0,

    initiateUpdateDiscountExistingOrder: false,
    updateDiscountExistingOrderDetailId: '',
    updateDiscountExistingOrderCouponID: '',
    updateDiscountExistingOrderIsSelectFromPreset: false,
    updateDiscountExistingOrderCouponName: '',
    updateDiscountExistingOrderCouponDType: '',
    updateDiscountExistingOrderCouponDValue: 0,
    updateDiscountExistingOrderCouponReason: '',

    initiateUpdateTopupExistingOrder: false,
    updateTopupExistingOrderDetailId: '',
    updateTopupExistingOrderCouponID: '',
    updateTopupExistingOrderIsSelectFromPreset: false,
    updateTopupExistingOrderCouponName: '',
    updateTopupExistingOrderCouponDType: '',
    updateTopupExistingOrderCouponDValue: 0,
    updateTopupExistingOrderCouponReason: '',

    discountOnItemDetail: null as CartItem | OrderItem | null,
    initiateAddRemoveOrderItemDiscount: false,
    isFetchListenerSetForV2: false,
    addRemoveItemDiscountOrderId: '',
    addRemoveItemDiscountOnOrderItemId: '',
    addRemoveItemDiscountOrderOption: false,
    addRemoveItemDiscountOrderAmount: 0,
    addRemoveItemDiscountOrderQty: 0,
    addRemoveItemDiscountOrderReason: '',
    addRemoveItemDiscountOrderType: '',

    /** The permission that waits for a manager's PIN, and whether one was accepted for it. */
    actionAfterAuth: '',
    isAuthForAction: false,

    printerIdsListForV2: [] as ActivePrinter[],
    delayPrintEventsArr: [] as DelayPrintOrder[],
    successManualPrintingIds: [] as string[],
    refreshPrintDelayData: false,
    refundOptions: null as RefundOptions | null,
    deviceIdentifier: null as string | null,
    currentBillingCounter: null as BillingCounter | null,
    /** Whether the void popup voids a dish or restores it. */
    operationSelected: '' as '' | 'VOID' | 'UNVOID',
  }),
  {
    SET_FILTER: { payload: 'filter' },
    SET_ORDER_TAB: { payload: 'orderTab' },
    SET_SELECTED_ORDER_ID: { payload: 'selectedOrderId' },
    SET_SELECTED_ORDER: {
      reduce: ({ payload }: { payload: { orderDetail: Order | null; orderBill: Bill | null } }) => ({
        selectedOrderDetail: payload.orderDetail,
        selectedOrderBill: payload.orderBill,
      }),
    },
    SET_POPUP_ORDER: {
      reduce: ({ payload }: { payload: { flag: PopupFlag; orderId?: string | null } }, { popupOrderIds }) => ({
        popupOrderIds: { ...popupOrderIds, [payload.flag]: payload.orderId },
      }),
    },
    SET_ITEM_ID: { payload: 'selectedItemId' },
    OPERATION_SELECTED: { payload: 'operationSelected' },
    SET_SELECT_ORDER_TYPE_OBJ: { payload: 'selectOrderTypeObject', creator: 'setSelectOrderTypeObject' },
    SET_DISCOUNT_ON_ITEM_DETAIL: { payload: 'discountOnItemDetail' },
    SET_REFUND_OPTIONS: { payload: 'refundOptions' },

    IS_ORDER_UNDER_PAYMENT_PROCESS: { payload: 'isOrderUnderPaymentProcess' },
    SET_PAYMENT_METHOD: { payload: 'paymentMethod' },
    SET_PAYMENT_SUCCESS: { payload: 'paymentSuccess' },
    SET_CASH_REMAINING: { payload: 'cashRemaining' },
    SET_DELETING_PAYMENT_ID: { payload: 'deletingPaymentId' },
    SET_INIT_PAYMENT_ADDITION: { payload: 'initiatePaymentAddition' },
    SET_INIT_PAYMENT_DELETION: { payload: 'initiatePaymentDeletion' },

    ADD_MERGE_BILL_IDS: {
      reduce: ({ payload }: { payload: string }, { mergeBillIds }) => ({ mergeBillIds: [...mergeBillIds, payload] }),
    },
    DELETE_MERGE_BILL_ID: {
      type: 'DELETE_MERGE_BILL_IDS',
      payload: 'mergeBillIds',
      set: { mergeBillRecords: [], mergePaidBalance: null },
    },
    SET_MERGE_PAID_BALANCE: { payload: 'mergePaidBalance' },
    SET_MERGE_BILL_RECORDS: {
      reduce: ({ payload }: { payload: { billRecords: Bill[]; detailRecords: Order[] } }) => ({
        mergeBillRecords: payload.billRecords,
        mergeBillDetailsRecords: payload.detailRecords,
      }),
    },
    DELETE_MERGE_BILL_RECORDS: {
      set: { mergeBillRecords: [], mergeBillDetailsRecords: [], mergeBillIds: [], mergePaidBalance: null },
    },

    SET_STAFF_DETAILS: { payload: 'staffDetails' },
    SET_STAFF_ATTENDANCE_LAST_RECORD: { payload: 'staffAttendanceLastRecord' },
    SET_STAFF_ATTENDANCE_CLOCK_STATE: {
      payload: 'staffAttendanceClockState',
      creator: 'setStaffAttendanceClockState',
    },
    SET_STAFF_ATTENDANCE_WRITE_SUCCESS_NOTIFIER: { payload: 'staffAttendanceWriteSuccess' },
    INITIATE_STAFF_CLOCK_IN_CLOCK_OUT_ENTRY: {
      toggle: 'initiateStaffClockInClockOutEntry',
      creator: 'initiateStaffClockInClockOutEntryFunc',
    },

    INITIATE_REMOVE_ADD_SERVICE_PACKAGE_CHARGE: {
      toggle: 'initiateRemoveAddServicePackageCharge',
      creator: 'initiateRemoveAddServiceChargeFunc',
    },
    REMOVE_ADD_SERVICE_PACKAGING_CHARGE: {
      fields: ['removeAddServiceChargeOrderDetailId', 'removeOrAddServiceCharge', 'removeOrAddPackagingCharge'],
      creator: 'removeAddServiceCharge',
    },
    INITIATE_UPDATE_DISCOUNT_EXISTING_ORDER: {
      toggle: 'initiateUpdateDiscountExistingOrder',
      creator: 'initiateUpdateDiscountExistingOrderFunc',
    },
    UPDATE_DISCOUNT_INTO_EXISTING_ORDER: {
      fields: [
        'updateDiscountExistingOrderDetailId',
        'updateDiscountExistingOrderCouponID',
        'updateDiscountExistingOrderCouponName',
        'updateDiscountExistingOrderCouponDType',
        'updateDiscountExistingOrderCouponDValue',
        'updateDiscountExistingOrderCouponReason',
      ],
      optional: ['updateDiscountExistingOrderIsSelectFromPreset'],
      creator: 'updateDiscountIntoExistingOrder',
    },
    INITIATE_UPDATE_TOPUP_EXISTING_ORDER: {
      toggle: 'initiateUpdateTopupExistingOrder',
      creator: 'initiateUpdateTopupExistingOrderFunc',
    },
    UPDATE_TOPUP_INTO_EXISTING_ORDER: {
      fields: [
        'updateTopupExistingOrderDetailId',
        'updateTopupExistingOrderCouponID',
        'updateTopupExistingOrderCouponName',
        'updateTopupExistingOrderCouponDType',
        'updateTopupExistingOrderCouponDValue',
        'updateTopupExistingOrderCouponReason',
      ],
      optional: ['updateTopupExistingOrderIsSelectFromPreset'],
      creator: 'updateTopupIntoExistingOrder',
    },
    INITIATE_ADD_REMOVE_DISCOUNT_ORDER_ITEM: {
      toggle: 'initiateAddRemoveOrderItemDiscount',
      creator: 'initiateAddRemoveDiscountOnOrderItemFunc',
    },
    ADD_REMOVE_DISCOUNT_ORDER_ITEM: {
      fields: [
        'addRemoveItemDiscountOrderId',
        'addRemoveItemDiscountOnOrderItemId',
        'addRemoveItemDiscountOrderOption',
        'addRemoveItemDiscountOrderAmount',
        'addRemoveItemDiscountOrderQty',
        'addRemoveItemDiscountOrderReason',
        'addRemoveItemDiscountOrderType',
      ],
      creator: 'addRemoveDiscountOnOrderItem',
    },

    /** A manager's PIN counts for the one action it was asked for. */
    ACTION_AFTER_AUTH: { payload: 'actionAfterAuth', set: { isAuthForAction: false } },
    AUTH_FOR_ACTION: { payload: 'isAuthForAction' },
    CLEAR_AUTH_ACTION: { set: { isAuthForAction: false, actionAfterAuth: '' } },
    LOCK_SCREEN_ENABLED: { payload: 'lockScreenEnabled' },

    SET_DEVICE_IDENTIFIER: { payload: 'deviceIdentifier' },
    SET_CURRENT_BILLING_COUNTER: { payload: 'currentBillingCounter' },
    IS_LAST_ACTIVE_INTERVAL_UPDATE: { payload: 'isLastActiveIntervalUpdate' },
    SET_SYNC_PROGRESS: { payload: 'syncProgress' },
    SET_SERVER_PUT_BACK_AT: { payload: 'serverPutBackAt' },
    SET_PRINTER_ID_LIST_FOR_V2: { payload: 'printerIdsListForV2' },
    SET_DELAY_PRINT_EVENTS_RESPONSE: { payload: 'delayPrintEventsArr' },
    IS_REFRESH_PRINT_DELAY_DATA: { payload: 'refreshPrintDelayData' },
    SET_SUCCESS_MANUAL_PRINTING_ID: { payload: 'successManualPrintingIds' },
    SET_FETCH_LISTENER_FOR_V2: { payload: 'isFetchListenerSetForV2' },
  },
)

export const DashboardActions = {
  ...dashboard.creators,
  ...popup.creators,
  deleteMergeBillId: (mergeBillIds: readonly string[], orderId: string) => ({
    type: dashboard.types.DELETE_MERGE_BILL_ID,
    payload: mergeBillIds.filter((id) => id !== orderId),
  }),
}
