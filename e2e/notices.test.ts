import { expect, test } from 'vitest'
import { recordedAs } from '../backend/payments/charges'
import { recordPayment } from '../backend/payments/recordPayment'
import { order_billing, order_detail } from '../src/database/schema'
import { openRestaurant } from './restaurant'
import {
  backToDesk,
  button,
  dapurPandan,
  openTable,
  payCash,
  popup,
  refundNotice,
  settle,
  takeOrder,
  unfoldNotices,
  unlock,
} from './staff'

const restaurant = await openRestaurant()

test('the advice while offline waits on the lock screen until somebody has folded it', async () => {
  const page = await restaurant.phoneOf('owner')
  const line = page.getByRole('status').getByRole('button')
  const advice = page.getByText('Reports will be updated')
  const lock = async () => {
    await button(page, 'Open menu').tap()
    await button(page, 'Lock Screen').tap()
    await button(page, '1').waitFor()
  }
  await restaurant.tryOut('go-away')
  await line.waitFor()
  expect(await advice.count()).toBe(0)
  await lock()
  await advice.waitFor()
  await unlock(page, dapurPandan.pins.owner)
  await line.tap()
  await advice.waitFor()
  await line.tap()
  await lock()
  expect(await advice.count()).toBe(0)
  await restaurant.tryOut('come-back')
  await line.waitFor({ state: 'detached' })
})

test('what comes up while a guest pays moves and covers nothing, and its list goes without pressing anything', async () => {
  const page = await restaurant.tabletOf('owner')
  const order_seq = await takeOrder(page, '3', ['Rendang Daging Tok'])
  await settle(page)
  await payCash(page, '50')
  await backToDesk(page)
  await openTable(page, '4')
  await settle(page)
  const card = button(page, 'MyDebit')
  const { x, y, width, height } = (await card.boundingBox())!

  await restaurant.change((edit) => {
    const [{ order_id }] = edit.objects(order_detail, { order_seq })
    const [bill] = edit.objects(order_billing, { order_id })
    recordPayment(edit, bill, { ...recordedAs.terminal, payment_id: 'late', amount: 34 })
  })
  await refundNotice(page).waitFor()
  expect(await card.boundingBox()).toEqual({ x, y, width, height })

  const line = page.getByRole('alert').getByRole('button')
  const answer = button(page, 'Give back RM 34.00 in cash')
  const ways = {
    'a tap beside it': () => page.touchscreen.tap(x + width / 2, y + height / 2),
    'a tap on the line': () => line.tap(),
    Escape: () => page.keyboard.press('Escape'),
    Back: () => page.goBack({ waitUntil: 'commit' }).catch(() => {}),
  }
  for (const [way, fold] of Object.entries(ways)) {
    await unfoldNotices(page)
    await answer.waitFor()
    await fold()
    await answer.waitFor({ state: 'detached' })
    expect(await popup(page).count(), way).toBe(0)
    expect(await card.isVisible(), way).toBe(true)
  }
  await card.tap()
  await popup(page).waitFor()
  expect(await line.isEnabled()).toBe(false)
})
