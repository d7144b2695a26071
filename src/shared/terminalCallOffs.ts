import type { AxiosError } from 'axios'
import { AppConstants } from '../common/appConstants'
import { nowInSeconds } from '../common/clock'
import { apiClient, apisRequest, tellRefusal } from '../net'
import { storedList } from '../platform/storedList'
import { every } from '../platform/timers'
import { follow, type AppStore, type PineLabPaymentInfo } from '../store'

/** What the payment service needs to know to take a payment off the card terminal. */
export type Transaction = Pick<PineLabPaymentInfo, 'orderId' | 'ptrId' | 'transactionId' | 'amount' | 'startTime'>

/** The service sends some codes as texts. */
type Code = number | string

export const isCode = (code: Code | undefined, wanted: number): boolean => String(code) === String(wanted)

interface CancelReply {
  http: { code: Code }
  data: { ResponseCode: Code }
  message?: string
}

/** Tells whether the service has taken the transaction off the terminal; otherwise staff have heard why not. */
export async function requestTerminalCancel(payment: Transaction): Promise<boolean> {
  const { data: reply } = await apisRequest<CancelReply>(AppConstants.pineLabCancelPayment, cancelBody(payment))
  const isAccepted = isCancelled(reply)
  if (!isAccepted) tellRefusal(reply)
  return isAccepted
}

/**
 * What staff have given up while a guest could still pay it. Each is kept with the device until the service has called
 * it off, or the guest's card would pay the bill a second time.
 */
const givenUp = storedList<Transaction>('terminalCallOffs')

/** Resolves when the service has been asked once. */
export async function callOffAtService(payment: Transaction): Promise<void> {
  await note(payment)
  await askService(payment)
}

const awaited = new Set<string>()

/** Calls a payment off if the page or the line ends before anybody here knows whether the terminal asks for it. */
export async function startAtService<Reply extends { status?: number }>(
  payment: Transaction,
  start: () => Promise<Reply>,
): Promise<Reply> {
  awaited.add(payment.transactionId)
  await note(payment)
  const reply = await start()
  awaited.delete(payment.transactionId)
  void (isAnswer(reply.status) ? strikeOff(payment) : askService(payment))
  return reply
}

const note = ({ orderId, ptrId, transactionId, amount, startTime }: Transaction) =>
  givenUp.change((others) => [...(others ?? []), { orderId, ptrId, transactionId, amount, startTime }])

const strikeOff = ({ transactionId }: Transaction) =>
  givenUp.change((all) => all?.filter((other) => other.transactionId !== transactionId))

const askedEvery = 30_000

/** Asks again for whatever is left: after a restart, when the line is back, and while a card is in the terminal. */
export const keepCallingOff = (store: AppStore): (() => void) =>
  follow(
    store,
    ({ user }) => [user.netStatus],
    ([isOnline]) => {
      if (!isOnline) return
      const askForAll = async () => {
        for (const payment of (await givenUp.read()) ?? []) {
          if (!awaited.has(payment.transactionId)) await askService(payment)
        }
      }
      void askForAll()
      return every(askedEvery, () => void askForAll())
    },
  )

/** No card stays in a terminal for so long: the guest has paid, or the service knows nothing of the payment. */
const refusesFor = 3600

async function askService(payment: Transaction): Promise<void> {
  const reply = await apiClient
    .post<CancelReply>(AppConstants.pineLabCancelPayment, cancelBody(payment))
    .catch((failure: AxiosError<CancelReply>) => failure.response)
  if (!isAnswer(reply?.status)) return
  const isOver = isCancelled(reply?.data) || payment.startTime + refusesFor < nowInSeconds()
  if (isOver) await strikeOff(payment)
}

/** Otherwise nobody knows whether the service has heard the question. */
const isAnswer = (httpStatus: number | undefined): boolean => httpStatus !== undefined && httpStatus < 500

const cancelBody = ({ orderId, ptrId, transactionId, amount }: Transaction) => ({
  order_id: orderId,
  ptr_id: ptrId,
  transaction_number: transactionId,
  amount,
})

const isCancelled = (reply: Partial<CancelReply> | undefined) =>
  isCode(reply?.http?.code, 201) && isCode(reply?.data?.ResponseCode, 0)
