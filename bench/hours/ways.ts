import type { Pool } from 'pg'
import type { Page } from 'playwright-core'
import { endCharge, openCharges, recordedAs } from '../../backend/payments/charges'
import { button, cashField, guest, payBy, payCash, popup, redeemVoucher, settleGuest } from '../../e2e/staff'
import type { Order } from '../../src/database/schema'
import type { Taking } from './Pad'
import { until } from './until'

interface Till {
  page: Page
  pool: Pool
  /** Of several that are paid as one, the first. */
  order: Order
}

/** Pays what the payment screen asks for, and tells how much was taken by which method. */
export type Way = (till: Till) => Promise<Taking[]>

const dueOn = async (page: Page) => Number(await cashField(page).inputValue())

const allDue =
  (method: string, pay: (till: Till, due: number) => Promise<unknown>): Way =>
  async (till) => {
    const amount = await dueOn(till.page)
    await pay(till, amount)
    return [{ method, amount }]
  }

const cash = allDue('Cash', ({ page }, due) => payCash(page, `${Math.floor(due / 10) * 10 + 10}`))

const atCounter = (method: string) => allDue(method, ({ page }) => payBy(page, method))

const terminal = allDue(recordedAs.terminal.payment_method, async (till) => {
  await button(till.page, recordedAs.terminal.payment_method).tap()
  await button(till.page, 'Cancel Payment').waitFor()
  await bankPays(till)
  await button(popup(till.page).filter({ hasText: 'Received in your account' }), 'Close').tap()
})

const qrCode = allDue(recordedAs.duitNow.payment_method, async (till) => {
  await button(till.page, 'DuitNow').tap()
  await till.page.getByRole('img', { name: 'QR code' }).waitFor()
  await bankPays(till)
})

const voucher: Way = async (till) => {
  const due = await dueOn(till.page)
  if (due <= 10) return cash(till)
  await redeemVoucher(till.page, 'Birthday', 'BIRTHDAY10')
  await until('the voucher to count', async () => (await dueOn(till.page)) < due)
  return [{ method: 'Voucher', amount: 10 }, ...(await cash(till))]
}

export const split: Way = async (till) => {
  const { page } = till
  await button(page, 'Split Bill').tap()
  await button(guest(page, 1), /^X \d/).first().tap()
  await button(page, 'Save').tap()
  const takings: Taking[] = []
  for (const [number, way] of [
    [2, atCounter('GrabPay')],
    [1, cash],
  ] as const) {
    await settleGuest(page, number)
    takings.push(...(await way(till)))
    await guest(page, number).getByText('Paid', { exact: true }).waitFor()
  }
  await button(page, 'Continue').tap()
  return takings
}

export const singleWays = [cash, atCounter('MyDebit'), terminal, qrCode, cash, voucher, atCounter('ShopeePay')]
export const mergedWays = [cash, terminal, atCounter('Credit Card'), qrCode]

/** Other stations' guests are paying too, so the charge is told by its order. */
async function bankPays({ pool, order }: Till): Promise<void> {
  const own = async () => (await openCharges(pool)).find(({ shares }) => shares[0].order_id === order.order_id)
  await endCharge(pool, (await until('the charge', own)).invoice, 'paid')
}
