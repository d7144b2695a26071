import { expect, test, vi } from 'vitest'
import type { HostCalls } from '../common/hostCalls'
import { OrderStatus } from '../common/orderStatus'
import { openCounter, settled } from '../database/jobs/counter.fixture'
import { kitchen_counter, order_detail } from '../database/schema'
import { objectIdAt } from '../database/schema/objectId'
import { printOwed } from './printOwed'

const { handedOver, notices } = vi.hoisted(() => ({ handedOver: [] as string[], notices: [] as string[] }))
vi.mock('../platform/host', () => ({
  callHost: async (name: string, { id }: HostCalls['printSlip']['args']) => {
    if (name !== 'printSlip') return { printed: false, trouble: 'host' }
    handedOver.push(id)
    return { printed: true }
  },
}))
vi.mock('../platform/storage')
vi.mock('../platform/timers')
vi.mock('../platform/protectedStore')
vi.mock('../platform/toast')
vi.mock('./notices', () => ({ showNotice: ({ title }: { title: string }) => (notices.push(title), () => {}) }))

const minutesAgo = (count: number) => `${objectIdAt(Date.now() - count * 60_000)}-0`

test.each([
  ['prints', 'although it has been moved on', 9, OrderStatus.Served],
  ['is left to staff', 'when it comes too late', 11, OrderStatus.Confirmed],
  ['is left to staff', 'when its order was called off meanwhile', 1, OrderStatus.Cancelled],
])('a docket owed from before a restart %s %s', async (fate, _, age, order_status) => {
  handedOver.length = notices.length = 0
  const { store, realm, addDish } = openCounter({ settings: { print: { on_accept_new_order: 2 } } })
  addDish({ id: 'laksa', item_name: 'Laksa', kitchen_counter_id: 'hot' })
  const items = [{ order_item_id: 'a', item_id: 'laksa', item_quantity: 1, item_status: 1, itr: 1 }]
  const _id = realm.write((edit) => {
    const place = { restaurant_id: '12', status: 1, printer_name: '10.0.0.1:9100' }
    edit.create(kitchen_counter, { ...place, kitchen_counter_id: 'hot', counter_name: 'Hot Kitchen' })
    return edit.create(order_detail, { order_id: 'o', order_seq: '3-1', restaurant_id: '12', order_status: 2, items })
      ._id
  })
  const record = realm.objectForPrimaryKey(order_detail, _id)!
  realm.write((edit) => void (edit.objectForPrimaryKey(order_detail, _id)!.order_status = order_status))
  await settled()

  const debt = { id: minutesAgo(age), type: 'order_detail', record, what: { kind: 'acceptOrderPrint', itr: 1 } }
  await printOwed(store, debt)
  const isPrinted = fate === 'prints'
  expect(handedOver).toEqual(isPrinted ? [`${debt.id}/0`] : [])
  expect(notices).toEqual(isPrinted ? [] : ['Not printed: order #3-1 for Hot Kitchen'])
})
