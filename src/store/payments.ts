import { defineSlice } from './defineSlice'
import type { PineLabPaymentInfo, VoucherListEntry } from './records'

/** What the screens of a payment in progress share. */
export const payments = defineSlice(
  () => ({
    /** The order that the payment screen was opened for, whatever the desk selects beneath it. */
    settlingOrderId: null as string | null,
    /** The guest of a split bill who pays; null while the bill is settled as a whole. */
    guestId: null as string | null,
    /** What the cash that was just taken on this screen leaves to hand back, and the payments that it stands on. */
    change: null as { amount: number; paymentIds: (string | null)[] } | null,
    /** The payment service is being asked to open a transaction on the card terminal. */
    isTerminalStarting: false,
    retryPineLabPaymentInitiate: false,
    cancelPineLabPaymentInitiate: false,
    selectedPineLabPaymentObj: null as PineLabPaymentInfo | null,
    qrisPage: { url: '', invoiceNumber: '' },
    /** Null until the server has named the restaurant's vouchers. */
    voucherData: null as VoucherListEntry[] | null,
    selectedVoucher: null as VoucherListEntry | null,
    voucherCode: null as string | null,
  }),
  {
    SET_SETTLING_ORDER_ID: { payload: 'settlingOrderId' },
    SET_GUEST_ID: { payload: 'guestId' },
    SET_CHANGE: { payload: 'change' },
    SET_TERMINAL_STARTING: { payload: 'isTerminalStarting' },
    SET_RETRY_PAYMENT_PINE_LAB_INITIATE: { payload: 'retryPineLabPaymentInitiate' },
    SET_CANCEL_PAYMENT_PINE_LAB_INITIATE: { payload: 'cancelPineLabPaymentInitiate' },
    SET_SELECTED_PINE_LAB_PAYMENT_OBJECT: { payload: 'selectedPineLabPaymentObj' },
    SET_QRIS_PAGE: { payload: 'qrisPage' },
    SET_VOUCHER_DATA: { payload: 'voucherData' },
    SET_SELECTED_VOUCHER: { payload: 'selectedVoucher' },
    SET_VOUCHER_CODE: { payload: 'voucherCode' },
  },
)
