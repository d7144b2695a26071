import { AxiosError } from 'axios'
import { beforeEach, expect, test, vi } from 'vitest'
import { log } from '../common/log'
import { order_billing_paymentsSchema, order_detail } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { apiClient, apisRequest } from '../net'
import { isOnBill } from '../orders/terminal/terminalPayment'
import { showToast } from '../platform/toast'
import { getPaymentInfoObject, removePaymentObjFromLocalStorage } from '../shared/cardTerminalPayments'
import { ActionTypes, configureStore, type AppStore } from '../store'
import { billOf } from './bills.fixture'
import { getQrData } from './duitNow/getQrData'
import { generateQrisPaymentLink } from './qris/generateQrisPaymentLink'
import {
  callOffUnlessOwed,
  cancelPaymentActionAfterConfirmation,
  openPineLabTerminal,
  startOnTerminal,
} from './terminal/terminalActions'
import { applyVoucher } from './vouchers/requests'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/timers')
vi.mock('../platform/reportFailure')
vi.mock('../common/log')
vi.mock('../platform/toast')
vi.mock('../net', () => ({ apisRequest: vi.fn(), apiClient: { post: vi.fn() } }))

let store: AppStore
beforeEach(async () => {
  vi.resetAllMocks()
  store = configureStore()
  store.dispatch({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: 'a' })
  await removePaymentObjFromLocalStorage('a')
})

const answer = (data: object, status = 201) => vi.mocked(apisRequest).mockResolvedValueOnce({ status, data })
const sent = () => vi.mocked(apisRequest).mock.calls.map(([, body]) => body)
const selected = () => store.getState().payments.selectedPineLabPaymentObj!

const terminalAccepts = (invoice_number: string, order_id = 'a') =>
  answer({
    http: { code: '201' },
    meta: { success: true },
    data: { pineLabsResponseCode: '0', amount: 50, order_id, invoice_number, pineLabsPtrId: 7 },
  })

test('the terminal gets one payment for a double press, and it replaces earlier ones of its orders', async () => {
  terminalAccepts('old', 'b')
  await startOnTerminal(store, { order_id: 'b', merged_order_ids: [] })
  for (const payload of ['a', 'b']) store.dispatch({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload })
  terminalAccepts('new')
  await Promise.all([openPineLabTerminal(store), openPineLabTerminal(store)])

  expect(sent().slice(1)).toMatchObject([{ order_id: 'a', merged_order_ids: ['b'] }])
  expect(await getPaymentInfoObject('b')).toEqual(selected())
  expect([selected().transactionId, store.getState().popup.openPineLabTerminalVisible]).toEqual(['new', true])
})

test('the terminal asks for no bill that another till has been paid for, and for nothing once that comes later', async () => {
  const ids = ['a', 'b', 'c']
  const setBalances = (...balances: number[]) => {
    const orderBillingList = ids.map((order_id, position) => billOf(balances[position], { order_id }))
    store.dispatch({ type: ActionTypes.SET_ORDER_BILLING_LIST, orderBillingList })
  }
  const orderList = ids.map((order_id) => newRecord(order_detail, { order_id }))
  store.dispatch({ type: ActionTypes.SET_ORDER_LIST, orderList })
  setBalances(0, 10, 20)
  terminalAccepts('t', 'b')
  await startOnTerminal(store, { order_id: 'a', merged_order_ids: ['b', 'c'] })
  expect(sent()).toMatchObject([{ order_id: 'b', merged_order_ids: ['c'] }])
  expect(callOffUnlessOwed(store, selected())).toBe(false)

  setBalances(0, 10, 0)
  answer({ http: { code: 201 }, data: { ResponseCode: 0 } })
  expect([callOffUnlessOwed(store, selected()), callOffUnlessOwed(store, selected())]).toEqual([true, true])
  await vi.waitFor(async () => expect(await getPaymentInfoObject('b')).toBeUndefined())
  expect(sent()).toHaveLength(2)
})

test("only a successful payment of the terminal's own transaction counts", async () => {
  terminalAccepts('t')
  await openPineLabTerminal(store)
  const ours = { status: 1, transaction_id: 't', payment_channel: 'pine-labs-credit-card' }
  const counts = (change: object) =>
    isOnBill(selected(), billOf(50, { payments: [newRecord(order_billing_paymentsSchema, { ...ours, ...change })] }))
  const others = [{ status: 2 }, { status: 4 }, { status: 9 }, { transaction_id: 'u' }, { payment_channel: 'cash' }]
  expect([counts({}), others.some(counts)]).toEqual([true, false])
})

test('a payment stays until the service has cancelled it; without one nothing is sent', async () => {
  terminalAccepts('t')
  await openPineLabTerminal(store)
  answer({ http: { code: 201 }, data: { ResponseCode: null }, message: 'The card is in the terminal' })
  expect(await cancelPaymentActionAfterConfirmation(store, selected())).toBe(false)
  expect(showToast).toHaveBeenLastCalledWith('The card is in the terminal')

  answer({ http: { code: '201' }, data: { ResponseCode: '0' } })
  expect(await cancelPaymentActionAfterConfirmation(store, selected())).toBe(true)
  expect(sent().at(-1)).toEqual({ order_id: 'a', ptr_id: 7, transaction_number: 't', amount: 50 })

  expect(await cancelPaymentActionAfterConfirmation(store, selected())).toBe(false)
  expect(sent()).toHaveLength(3)
  expect(showToast).toHaveBeenLastCalledWith('Something went wrong')
})

test.each([
  [201, { data: { qr_data: 'code' } }, 'code'],
  [201, { data: { data: { qr_data: 'code' } } }, 'code'],
  [201, { data: { qr_data: ' ' } }, null],
  [200, { data: { qr_data: 'code' } }, null],
])('DuitNow answers %i with %j: the code is %s', async (status, reply, code) => {
  answer(reply, status)
  expect(await getQrData(store.getState())).toBe(code)
})

test('a QRIS page opens only when it was made, and only over the bill that it was asked for', async () => {
  const data = { payment_page_url: 'https://pay.example/1', req: { order: { invoice_number: '1' } } }
  const isOpen = () => store.getState().popup.openWebviewPopupVisible
  answer({ http: { code: 200 }, data })
  await generateQrisPaymentLink(store)
  answer({ http: { code: 201 }, data })
  const late = generateQrisPaymentLink(store)
  store.dispatch({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: 'b' })
  await late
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

test.each([
  ['Not Found', 'Voucher does not exists.', 'enterValidVoucherCode'],
  ['Bad Request', 'Voucher limit exceeded.', 'voucherCodeNoLongerAvailable'],
  ['Bad Request', 'Only on Mondays', 'conditionsNotSatisfied'],
])('a voucher refused as %s, "%s" shows %s and logs no token', async (error, message, shown) => {
  const config = { data: '{"token":"secret"}' } as never
  const refusal = new AxiosError('Refused', '', config, null, { data: { error, message }, config } as never)
  vi.mocked(apiClient.post).mockRejectedValueOnce(refusal)
  expect(await applyVoucher(store.getState(), 'CODE')).toBe(shown)
  expect(JSON.stringify(vi.mocked(log).mock.calls)).not.toContain('secret')
})
