import { AppConstants } from '../common/appConstants'
import { newUuid } from '../common/randomText'
import { getCurrentTimeInSeconds } from '../common/time'
import { string } from '../i18n'
import { apisRequest } from '../net'
import { storedList } from '../platform/storedList'
import { showToast } from '../platform/toast'
import type { PineLabPaymentInfo } from '../store'
import { callOffAtService, isCode, startAtService } from './terminalCallOffs'

/** Guests have four minutes at the terminal. */
export const secondsToPay = 240

interface TerminalReply {
  http: { code: number | string }
  meta: { success: boolean; message?: string }
  data: {
    pineLabsResponseCode: number | string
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

/**
 * Opens a transaction that staff then pull up on the terminal, for what is due. Gives nothing when the payment service
 * refuses.
 */
export async function initiatePineLabPaymentInfoAPI(
  payment: TerminalPayment,
  due?: number,
): Promise<PineLabPaymentInfo | undefined> {
  // A number of our own, because a payment whose answer is lost must be called off all the same.
  const ownNumber = newUuid()
  const asked = { orderId: payment.order_id, transactionId: ownNumber, ptrId: '', amount: due ?? 0 }
  const { data: reply } = await startAtService({ ...asked, startTime: getCurrentTimeInSeconds() }, () =>
    apisRequest<TerminalReply>(AppConstants.pineLabPaymentInitate, {
      payment_channel: 'pine-labs-pos-channel',
      payment_gateway: 'pinelabs',
      origin: 'pos',
      payment_process: 'checkout',
      redeem_amount: 0,
      invoice_number: ownNumber,
      ...payment,
    }),
  )
  const isAccepted =
    isCode(reply?.http?.code, 201) && reply.meta?.success && isCode(reply.data?.pineLabsResponseCode, 0)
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
    due,
  }
  void savePaymentInfoLocalStorage(started)
  return started
}

const underWay = storedList<PineLabPaymentInfo>('pineLabPaymentInfo')

/** It takes the place of earlier payments of its orders: staff would wait for those in vain. */
export function savePaymentInfoLocalStorage(payment: PineLabPaymentInfo): Promise<void> {
  const orders = ordersOf(payment)
  return giveUp((earlier) => ordersOf(earlier).some((id) => orders.includes(id)), payment)
}

/** Takes it that nobody will hear of the end of any that began before that time. */
export const doubtPayments = (before: number): Promise<void> =>
  underWay.change((payments) =>
    payments?.map((payment) =>
      payment.startTime <= before ? { ...payment, deadlineTime: 0, isInDoubt: true } : payment,
    ),
  )

/** Takes off a payment that the guest has made. */
export const removePaymentObjFromLocalStorage = (orderId: string | number): Promise<void> =>
  underWay.change((payments) => payments?.filter((payment) => String(payment.orderId) !== String(orderId)))

/** Takes off a payment that nobody waits for any more, here and at the payment service. */
export const giveUpPayment = ({ transactionId }: PineLabPaymentInfo): Promise<void> =>
  giveUp((payment) => payment.transactionId === transactionId)

/** Nobody waits for any of them once the device is logged out, and another till may take the money. */
export const giveUpAllPayments = (): Promise<void> => giveUp(() => true)

async function giveUp(isGivenUp: (payment: PineLabPaymentInfo) => boolean, ...inTheirPlace: PineLabPaymentInfo[]) {
  let givenUp: PineLabPaymentInfo[] = []
  await underWay.change((payments) => {
    givenUp = (payments ?? []).filter(isGivenUp)
    return [...(payments ?? []).filter((payment) => !isGivenUp(payment)), ...inTheirPlace]
  })
  await Promise.all(givenUp.map(callOffAtService))
}

/** The payment under way for an order, alone or merged with others; null when none was ever started. */
export async function getPaymentInfoObject(orderId: string | number): Promise<PineLabPaymentInfo | null | undefined> {
  const payments = await paymentsUnderWay()
  return payments && payments.find((payment) => ordersOf(payment).includes(String(orderId)))
}

/** All whose end staff haven't been told yet, the oldest first. */
export const paymentsUnderWay = underWay.read

export const ordersOf = ({ orderId, mergedOrderArr }: PineLabPaymentInfo): string[] =>
  [orderId, ...mergedOrderArr].map(String)
