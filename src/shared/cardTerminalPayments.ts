import { AppConstants } from '../common/appConstants'
import { getCurrentTimeInSeconds } from '../common/time'
import { string } from '../i18n'
import { apisRequest } from '../net'
import { reportFailure } from '../platform/reportFailure'
import { storage } from '../platform/storage'
import { showToast } from '../platform/toast'
import type { PineLabPaymentInfo } from '../store'

const storedKey = 'pineLabPaymentInfo'
/** Guests have four minutes at the terminal. */
export const secondsToPay = 240

/** The service sends some as texts. */
type Code = number | string

const is = (code: Code | undefined, wanted: number) => String(code) === String(wanted)

interface TerminalReply {
  http: { code: Code }
  meta: { success: boolean; message?: string }
  data: {
    pineLabsResponseCode: Code
    amount: number
    order_id: string
    invoice_number: string
    pineLabsPtrId: string | number
    MerchantID: string | number
  }
}

export interface TerminalPayment {
  order_id: string
  merged_order_ids?: string[]
  country_code?: string | null
}

/** Opens a transaction that staff then pull up on the terminal. Gives nothing when the payment service refuses. */
export async function initiatePineLabPaymentInfoAPI(payment: TerminalPayment): Promise<PineLabPaymentInfo | undefined> {
  const { data: reply } = await apisRequest<TerminalReply>(AppConstants.pineLabPaymentInitate, {
    payment_channel: 'pine-labs-pos-channel',
    payment_gateway: 'pinelabs',
    origin: 'pos',
    payment_process: 'checkout',
    redeem_amount: 0,
    ...payment,
  })
  const isAccepted = is(reply?.http?.code, 201) && reply.meta?.success && is(reply.data?.pineLabsResponseCode, 0)
  if (!isAccepted) {
    showToast(reply?.meta?.message || string('somethingWentWrong'))
    return undefined
  }
  const { amount, order_id, invoice_number, pineLabsPtrId, MerchantID } = reply.data!
  const mergedOrderArr = payment.merged_order_ids ?? []
  const startTime = getCurrentTimeInSeconds()
  const started: PineLabPaymentInfo = {
    amount,
    isMergedObj: mergedOrderArr.length > 0,
    deadlineTime: startTime + secondsToPay,
    startTime,
    mergedOrderArr,
    orderId: order_id,
    transactionId: invoice_number,
    ptrId: pineLabsPtrId,
    merchantId: MerchantID,
  }
  void savePaymentInfoLocalStorage(started)
  return started
}

/** Tells whether the service has taken the transaction off the terminal; otherwise staff have heard why not. */
export async function requestTerminalCancel(payment: PineLabPaymentInfo): Promise<boolean> {
  const { orderId, ptrId, transactionId, amount } = payment
  const { data: reply } = await apisRequest<{ http: { code: Code }; data: { ResponseCode: Code } }>(
    AppConstants.pineLabCancelPayment,
    { order_id: orderId, ptr_id: ptrId, transaction_number: transactionId, amount },
  )
  const isAccepted = is(reply?.http?.code, 201) && is(reply.data?.ResponseCode, 0)
  if (!isAccepted) showToast(reply?.message || string('somethingWentWrong'))
  return isAccepted
}

/** It takes the place of earlier payments of its orders: staff would wait for those in vain, and cancel them. */
export function savePaymentInfoLocalStorage(payment: PineLabPaymentInfo): Promise<void> {
  const orders = ordersOf(payment)
  const isOfOtherOrders = (earlier: PineLabPaymentInfo) => !ordersOf(earlier).some((id) => orders.includes(id))
  return change((payments) => [...(payments ?? []).filter(isOfOtherOrders), payment])
}

export const removePaymentObjFromLocalStorage = (orderId: string | number): Promise<void> =>
  change((payments) => payments?.filter((payment) => String(payment.orderId) !== String(orderId)))

/** The payment under way for an order, alone or merged with others; null when none was ever started. */
export async function getPaymentInfoObject(orderId: string | number): Promise<PineLabPaymentInfo | null | undefined> {
  const payments = await paymentsUnderWay()
  return payments && payments.find((payment) => ordersOf(payment).includes(String(orderId)))
}

/** All whose end staff haven't been told yet, the oldest first. */
export async function paymentsUnderWay(): Promise<PineLabPaymentInfo[] | null> {
  try {
    await lastChange
    return await readPayments()
  } catch (error) {
    reportFailure('getPaymentInfoObject', error)
    return null
  }
}

export const ordersOf = ({ orderId, mergedOrderArr }: PineLabPaymentInfo): string[] =>
  [orderId, ...mergedOrderArr].map(String)

let lastChange: Promise<void> = Promise.resolve()

/** One change after another: two at once would drop a payment that a guest is just making. */
function change(next: (payments: PineLabPaymentInfo[] | null) => PineLabPaymentInfo[] | undefined): Promise<void> {
  lastChange = lastChange.then(async () => {
    try {
      const payments = next(await readPayments())
      if (payments) await storage.set(storedKey, JSON.stringify(payments))
    } catch (error) {
      reportFailure('pineLabPaymentInfo', error)
    }
  })
  return lastChange
}

async function readPayments(): Promise<PineLabPaymentInfo[] | null> {
  const stored = await storage.get(storedKey)
  return stored === null ? null : JSON.parse(stored)
}
