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
const secondsToPay = 240

interface TerminalReply {
  http: { code: number }
  meta: { success: boolean; message?: string }
  data: {
    pineLabsResponseCode: number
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
  country_code?: string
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
  const isAccepted = reply?.http?.code === 201 && reply.meta?.success && reply.data?.pineLabsResponseCode === 0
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

export const savePaymentInfoLocalStorage = (payment: PineLabPaymentInfo): Promise<void> =>
  change((payments) => [...(payments ?? []), payment])

export const removePaymentObjFromLocalStorage = (orderId: string | number): Promise<void> =>
  change((payments) => payments?.filter((payment) => String(payment.orderId) !== String(orderId)))

/** The oldest payment under way for an order, alone or merged with others; null when none was ever started. */
export async function getPaymentInfoObject(orderId: string | number): Promise<PineLabPaymentInfo | null | undefined> {
  try {
    await lastChange
    const payments = await readPayments()
    return payments && payments.find((payment) =>
      [payment.orderId, ...payment.mergedOrderArr].some((id) => String(id) === String(orderId)))
  } catch (error) {
    reportFailure('getPaymentInfoObject', error)
    return null
  }
}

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
