/*
 * Exercises the card terminal, QRIS, DuitNow and vouchers against a real store, with network,
 * storage, toasts and alerts mocked. Requests leave by two roads: apisRequest carries terminal
 * starts, cancellations and requests for codes, while apiClient.post carries call-offs and
 * vouchers. Replies are queued and used up in the order of the requests, so a test queues its
 * reply before the step that consumes it. Much of the work goes on in the background after a store
 * change, which is why many checks poll.
 */
import { AxiosError } from 'axios'
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { nowInSeconds } from '../common/clock'
import { log } from '../common/log'
import { openFor } from '../database/restaurantRealm'
import { order_billing_paymentsSchema, order_detail } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { apiClient, apisRequest } from '../net'
import { isOnBill } from '../orders/terminal/terminalPayment'
import { showAlert } from '../platform/alert'
import { storage } from '../platform/storage'
import { showToast } from '../platform/toast'
import { getPaymentInfoObject } from '../shared/cardTerminalPayments'
import { keepCallingOff } from '../shared/terminalCallOffs'
import { ActionCreators, ActionTypes, configureStore, type AppStore } from '../store'
import { billOf } from './bills.fixture'
import { getQrData } from './duitNow/getQrData'
import { generateQrisPaymentLink } from './qris/generateQrisPaymentLink'
import { doubtAfterPutBack } from './terminal/doubtAfterPutBack'
import { followDue } from './terminal/followDue'
import { cancelPaymentActionAfterConfirmation, openPineLabTerminal, startOnTerminal } from './terminal/terminalActions'
import { applyVoucher } from './vouchers/requests'

// Vitest lifts these calls above the imports, so the modules imported above already get the mocks.
// Without a factory it takes the file in a neighbouring __mocks__ folder, or else mocks the module
// automatically.
vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/timers')
vi.mock('../platform/reportFailure')
vi.mock('../common/log')
vi.mock('../platform/toast')
vi.mock('../platform/alert')
// The other exports of the module stay real; only the two that send are replaced.
vi.mock('../net', async (original) => ({
  ...(await original<object>()),
  apisRequest: vi.fn(),
  apiClient: { post: vi.fn() },
}))

let store: AppStore
beforeEach(async () => {
  // Drops queued replies as well as recorded calls, so a reply that one test left over can't reach
  // the next. The default reply of apiClient.post has to be set after this.
  vi.resetAllMocks()
  store = configureStore()
  store.dispatch({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: 'a' })
  vi.mocked(apiClient.post).mockResolvedValue({ status: 201, data: { http: { code: 201 }, data: { ResponseCode: 0 } } })
  // A payment or a call-off that an earlier test stored would otherwise be picked up here.
  await storage.remove('pineLabPaymentInfo')
  await storage.remove('terminalCallOffs')
})

const answer = (data: object, status = 201) => vi.mocked(apisRequest).mockResolvedValueOnce({ status, data })
/**
 * The bodies of all requests through apisRequest since the test began. Call-offs aren't among
 * them; the first describe block reads those with calledOff.
 */
const sent = () => vi.mocked(apisRequest).mock.calls.map(([, body]) => body)
/**
 * Holds a payment only after a start was accepted and until it is cancelled; the exclamation mark
 * merely quiets the type check.
 */
const selected = () => store.getState().payments.selectedPineLabPaymentObj!

/**
 * The invoice_number given here comes back as the transactionId of the selected payment, which is
 * how the tests tell 'old' from 'new'.
 */
const terminalAccepts = (invoice_number: string, order_id = 'a') =>
  answer({
    http: { code: '201' },
    meta: { success: true },
    data: { pineLabsResponseCode: '0', amount: 50, order_id, invoice_number, pineLabsPtrId: 7 },
  })

// Order b first gets a payment of its own. Then a and b are merged, and the new payment must take
// over what is stored for b.
test('the terminal gets one payment for a double press, and it replaces earlier ones of its orders', async () => {
  terminalAccepts('old', 'b')
  await startOnTerminal(store, { order_id: 'b', merged_order_ids: [] })
  for (const payload of ['a', 'b']) store.dispatch({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload })
  terminalAccepts('new')
  // Both presses begin before either has an answer, so the second meets the first still under way.
  // Only one reply is queued for the two.
  await Promise.all([openPineLabTerminal(store), openPineLabTerminal(store)])

  expect(sent().slice(1)).toMatchObject([{ order_id: 'a', merged_order_ids: ['b'] }])
  expect(await getPaymentInfoObject('b')).toEqual(selected())
  expect([selected().transactionId, store.getState().popup.openPineLabTerminalVisible]).toEqual(['new', true])
})

describe('while others act, the terminal', () => {
  const ids = ['a', 'b', 'c']
  // Balances go by position: (0, 10, 20) means that a is paid, b owes 10 and c owes 20.
  const setBalances = (...balances: number[]) => {
    const orderBillingList = ids.map((order_id, position) => billOf(balances[position], { order_id }))
    store.dispatch({ type: ActionTypes.SET_ORDER_BILLING_LIST, orderBillingList })
  }
  const readBills = (isRead: boolean) => store.dispatch(ActionCreators.setOrderBillingListSchemaRetrieveStatus(isRead))
  const calledOff = () => vi.mocked(apiClient.post).mock.calls.map(([, body]) => body)
  let stop: () => void
  // Runs after the outer beforeEach, so the store is fresh. Orders and bills must be in place
  // before the start, which leaves out a because nothing is due on it; followDue then watches from
  // that point.
  beforeEach(async () => {
    const orderList = ids.map((order_id) => newRecord(order_detail, { order_id, order_seq: order_id }))
    store.dispatch({ type: ActionTypes.SET_ORDER_LIST, orderList })
    setBalances(0, 10, 20)
    readBills(true)
    terminalAccepts('old', 'b')
    await startOnTerminal(store, { order_id: 'a', merged_order_ids: ['b', 'c'] })
    stop = followDue(store)
  })
  // A follower left running would still react to its store and send through mocks that the next
  // test shares.
  afterEach(() => stop())

  // The start covers b and c. Once b is paid elsewhere, the old transaction is called off, a new
  // one asks for c alone, and nothing stays stored for b.
  test('asks for no bill that another till has been paid for, and for what is left when that comes later', async () => {
    expect(sent()).toMatchObject([{ order_id: 'b', merged_order_ids: ['c'] }])
    // Queued before the balances change, since that change alone sets off the new start.
    terminalAccepts('new', 'c')
    setBalances(0, 0, 20)
    await expect.poll(() => selected().transactionId).toBe('new')
    expect(calledOff()).toMatchObject([{ transaction_number: 'old', ptr_id: 7, order_id: 'b' }])
    expect(sent().slice(1)).toMatchObject([{ order_id: 'c', merged_order_ids: [] }])
    expect(await getPaymentInfoObject('b')).toBeUndefined()
  })

  test('asks for nothing once all is paid; what the service has not called off is tried again after a restart', async () => {
    // The first call-off fails, so it has to stay noted for later.
    vi.mocked(apiClient.post).mockRejectedValueOnce(new AxiosError('Network Error'))
    setBalances(0, 0, 0)
    await expect.poll(() => store.getState().popup.openPineLabTerminalVisible).toBe(false)
    await expect.poll(() => calledOff()).toHaveLength(1)
    const stopCallingOff = keepCallingOff(store)
    // The network comes and goes twice, yet one retry follows: it is accepted, and nothing is left
    // to call off. With the failed attempt that makes two calls.
    for (const isOnline of [false, true, false, true]) {
      store.dispatch(ActionCreators.checkInternet(isOnline))
      await new Promise((resolve) => setTimeout(resolve, 10))
    }
    stopCallingOff()
    expect(calledOff()).toMatchObject([{ transaction_number: 'old' }, { transaction_number: 'old' }])
    // The one request is the start from beforeEach; with nothing due no other may follow.
    expect(sent()).toHaveLength(1)
  })

  test('asks no more for orders that ended while this till was off for days; at its start it first reads them', async () => {
    // Only Date is faked, two days ahead. Real timers keep driving setTimeout and expect.poll.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2 * 86_400_000 })
    onTestFinished(() => void vi.useRealTimers())
    const showNone = () => store.dispatch({ type: ActionTypes.SET_ORDER_BILLING_LIST, orderBillingList: [] })
    // While the bills count as unread, an empty list proves nothing about the orders, so no
    // call-off may follow. The same empty list counts once they have been read.
    readBills(false)
    showNone()
    // Gives a wrong call-off time to happen; checked at once, its absence would prove nothing.
    await new Promise((resolve) => setTimeout(resolve, 10))
    expect(calledOff()).toEqual([])
    readBills(true)
    showNone()
    await expect.poll(() => calledOff()).toMatchObject([{ transaction_number: 'old' }])
    expect(sent()).toHaveLength(1)
  })
})

test('after a restore nobody waits for a payment that the server may have lost, and a new one counts down as ever', async () => {
  const { dispatch, getState } = store
  // The pair is the waiting popup first and the timeout popup second, so [true, false] means that
  // staff still wait for the terminal.
  const shown = () => {
    const { openPineLabTerminalVisible, openPineLabTimeoutVisible } = getState().popup
    return [openPineLabTerminalVisible, openPineLabTimeoutVisible]
  }
  terminalAccepts('lost')
  await startOnTerminal(store, { order_id: 'a', merged_order_ids: [] })
  // Without a put-back time in the store, the running payment is left as it is.
  doubtAfterPutBack(store)()
  expect(shown()).toEqual([true, false])
  // Now the payment is no younger than the restore. The timeout popup takes over, and the
  // transaction stays selected but marked as in doubt.
  dispatch({ type: ActionTypes.SET_SERVER_PUT_BACK_AT, payload: nowInSeconds() })
  doubtAfterPutBack(store)()
  await expect.poll(shown).toEqual([false, true])
  expect(selected()).toMatchObject({ transactionId: 'lost', isInDoubt: true })

  // Two seconds on, the next payment clearly starts after the put-back time, so the same check
  // must leave it alone.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2000 })
  onTestFinished(() => void vi.useRealTimers())
  terminalAccepts('new')
  await startOnTerminal(store, { order_id: 'a', merged_order_ids: [] })
  // Somebody else has signed in.
  doubtAfterPutBack(store)()
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect(shown()).toEqual([true, false])
})

test('no guest is asked to pay before the server knows what this till has taken', async () => {
  // All timers are faked here, so the waits move only when the test advances them.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const realm = { isSent: false }
  // The realm is cut down to the one flag that the waiting depends on.
  openFor.set(store, { realm } as never)
  // Every request is refused, because this test only counts how many go out.
  vi.mocked(apisRequest).mockResolvedValue({ status: 400, data: {} })
  // The promises are deliberately not awaited: they can't settle before the timers move.
  const ask = () => void [openPineLabTerminal(store), generateQrisPaymentLink(store)]
  ask()
  // With the flag still false, both asks give up within these 20 seconds.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(showToast).toHaveBeenCalledWith('Please check your internet and try again.')
  ask()
  await vi.advanceTimersByTimeAsync(1050)
  expect(sent()).toEqual([])
  realm.isSent = true
  await vi.advanceTimersByTimeAsync(1000)
  // Two requests and not four: the asks that gave up earlier don't wake when the flag turns.
  expect(sent()).toHaveLength(2)

  // Staff read what they wait for, and may take another way to pay.
  realm.isSent = false
  ask()
  await vi.advanceTimersByTimeAsync(1050)
  // Cleared so that the last check sees only toasts shown after giving up.
  vi.mocked(showToast).mockClear()
  // The last two alerts belong to the two ways just asked. The third argument holds the buttons,
  // and the first of them ends the wait.
  for (const [title, , [giveUp]] of vi.mocked(showAlert).mock.calls.slice(-2)) {
    expect(title).toBe('Waiting for the server')
    giveUp.onPress!()
  }
  realm.isSent = true
  await vi.advanceTimersByTimeAsync(50)
  // The starting flag must be released too, and the count stays at the two requests from before.
  expect([store.getState().payments.isTerminalStarting, sent().length]).toEqual([false, 2])
  expect(showToast).not.toHaveBeenCalled()
})

test('a start that nobody has answered is called off under the number that it was given here', async () => {
  // The reply carries no HTTP status, as when the connection drops. Whether the terminal got the
  // payment is then unknown, so it has to be called off.
  vi.mocked(apisRequest).mockResolvedValueOnce({ data: { status: 0, message: 'Network Error' } })
  await openPineLabTerminal(store)
  // No transaction number came back, so the one in the request body is all there is to call it off
  // by.
  const [{ invoice_number }] = sent() as { invoice_number: string }[]
  await expect.poll(() => apiClient.post).toHaveBeenCalled()
  expect(vi.mocked(apiClient.post).mock.calls[0][1]).toMatchObject({ transaction_number: invoice_number })
})

test('a start is called off after a restart when the page ended before its answer came, and not while it waits', async () => {
  // The promise's executor runs as soon as it is built, so refuse is replaced before the start is
  // made, and the test decides when the answer comes.
  let refuse = () => {}
  vi.mocked(apisRequest).mockReturnValueOnce(
    new Promise((resolve) => (refuse = () => resolve({ status: 201, data: {} }))),
  )
  const started = openPineLabTerminal(store)
  await expect.poll(() => sent()).toHaveLength(1)
  // Read while the start is unanswered, this is what a page that ended now would leave behind.
  const noted = await storage.get('terminalCallOffs')
  // In the page that still waits for the answer, the noted start must not be called off.
  keepCallingOff(store)()
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect(apiClient.post).not.toHaveBeenCalled()
  refuse()
  await started
  // A refused start leaves nothing to call off, so its note goes.
  await expect.poll(() => storage.get('terminalCallOffs')).toBe('[]')

  // Putting the note back acts out the restart: it is in storage, but no start is waiting for an
  // answer any more.
  await storage.set('terminalCallOffs', noted!)
  keepCallingOff(store)()
  await expect.poll(() => apiClient.post).toHaveBeenCalledOnce()
})

test("only a successful payment of the terminal's own transaction counts", async () => {
  terminalAccepts('t')
  await openPineLabTerminal(store)
  const ours = { status: 1, transaction_id: 't', payment_channel: 'pine-labs-credit-card' }
  // Each change overrides one field of a payment that would count, so that field alone must be
  // enough to reject it.
  const counts = (change: object) =>
    isOnBill(selected(), billOf(50, { payments: [newRecord(order_billing_paymentsSchema, { ...ours, ...change })] }))
  const others = [{ status: 2 }, { status: 4 }, { status: 9 }, { transaction_id: 'u' }, { payment_channel: 'cash' }]
  expect([counts({}), others.some(counts)]).toEqual([true, false])
})

test('a payment stays until the service has cancelled it; without one nothing is sent', async () => {
  terminalAccepts('t')
  await openPineLabTerminal(store)
  // The outer codes look like success, but the empty ResponseCode means that nothing was
  // cancelled; the message goes to staff.
  answer({ http: { code: 201 }, data: { ResponseCode: null }, statusCode: 200, message: 'The card is in the terminal' })
  expect(await cancelPaymentActionAfterConfirmation(store, selected())).toBe(false)
  expect(showToast).toHaveBeenLastCalledWith('The card is in the terminal')

  answer({ http: { code: '201' }, data: { ResponseCode: '0' } })
  expect(await cancelPaymentActionAfterConfirmation(store, selected())).toBe(true)
  // The ptr_id of 7 and the amount of 50 come from the terminal's reply to the start.
  expect(sent().at(-1)).toEqual({ order_id: 'a', ptr_id: 7, transaction_number: 't', amount: 50 })

  // The payment is gone after the cancellation, so this call has nothing to work on. The three
  // requests are the start, the refused cancellation and the accepted one.
  expect(await cancelPaymentActionAfterConfirmation(store, selected())).toBe(false)
  expect(sent()).toHaveLength(3)
  expect(showToast).toHaveBeenLastCalledWith('Something went wrong')
})

// The code is found one or two levels deep. A blank code, or any status here but 201, gives null.
test.each([
  [201, { data: { qr_data: 'code' } }, 'code'],
  [201, { data: { data: { qr_data: 'code' } } }, 'code'],
  [201, { data: { qr_data: ' ' } }, null],
  [200, { data: { qr_data: 'code' } }, null],
])('DuitNow answers %i with %j: the code is %s', async (status, reply, code) => {
  answer(reply, status)
  expect(await getQrData(store.getState())).toBe(code)
})

test('of two QRIS pages the one that was asked for last stays, whichever answer comes first', async () => {
  // Each request leaves a function here that answers it, so the test can answer the second before
  // the first.
  const replies: ((invoice_number: string) => void)[] = []
  vi.mocked(apisRequest).mockImplementation(
    () =>
      new Promise((resolve) =>
        replies.push((invoice_number) =>
          resolve({
            data: {
              http: { code: 201 },
              data: { payment_page_url: 'https://pay.example', req: { order: { invoice_number } } },
            },
          } as never),
        ),
      ),
  )
  const asked = [generateQrisPaymentLink(store), generateQrisPaymentLink(store)]
  // Both requests must be out before they are answered, or replies[1] would not exist yet.
  await expect.poll(() => replies).toHaveLength(2)
  replies[1]('second')
  replies[0]('first')
  await Promise.all(asked)
  expect(store.getState().payments.qrisPage.invoiceNumber).toBe('second')
})

test('a QRIS page opens only when it was made, and only over the bill that it was asked for', async () => {
  const data = { payment_page_url: 'https://pay.example/1', req: { order: { invoice_number: '1' } } }
  const isOpen = () => store.getState().popup.openWebviewPopupVisible
  // The request itself has told this one, in staff's language.
  answer({ status: 0, message: 'Network Error' })
  await generateQrisPaymentLink(store)
  expect(showToast).not.toHaveBeenCalled()
  answer({ http: { code: 200 }, data })
  await generateQrisPaymentLink(store)
  answer({ http: { code: 201 }, data })
  // The settling order changes from a to b while this request is under way, so its page must not
  // open over b.
  const late = generateQrisPaymentLink(store)
  store.dispatch({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: 'b' })
  await late
  // One check covers all three attempts: no answer, the wrong code and the wrong bill.
  expect(isOpen()).toBe(false)

  answer({ http: { code: 201 }, data })
  await generateQrisPaymentLink(store)
  expect([isOpen(), store.getState().payments.qrisPage.invoiceNumber]).toEqual([true, '1'])
})

test('staff learn when a voucher got no answer at all', async () => {
  vi.mocked(apiClient.post).mockRejectedValueOnce(new AxiosError('Network Error'))
  await applyVoucher(store.getState(), 'CODE')
  expect(showToast).toHaveBeenCalledWith(expect.stringContaining('lost your connection'))
})

// The last two rows share the error and differ in the message, so the message has to tell them
// apart; one that isn't known gets the general text.
test.each([
  ['Not Found', 'Voucher does not exists.', 'enterValidVoucherCode'],
  ['Bad Request', 'Voucher limit exceeded.', 'voucherCodeNoLongerAvailable'],
  ['Bad Request', 'Only on Mondays', 'conditionsNotSatisfied'],
])('a voucher refused as %s, "%s" shows %s and logs no token', async (error, message, shown) => {
  // Axios keeps the request's config, body included, on the error and on its response, so logging
  // the error whole would write the token into the log.
  const config = { data: '{"token":"secret"}' } as never
  const refusal = new AxiosError('Refused', '', config, null, { data: { error, message }, config } as never)
  vi.mocked(apiClient.post).mockRejectedValueOnce(refusal)
  expect(await applyVoucher(store.getState(), 'CODE')).toBe(shown)
  expect(JSON.stringify(vi.mocked(log).mock.calls)).not.toContain('secret')
})
