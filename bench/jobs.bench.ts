import 'fake-indexeddb/auto'
import { calculateOfflineCartBill2 } from '../src/billing'
import { openCounter, settled } from '../src/database/jobs/counter.fixture'
import { menu_items, order_billing, order_detail } from '../src/database/schema'
import type { AppDispatch } from '../src/store'
import { addDish, closeCart, openCart, placeOrder } from '../src/store/commands'
import { median } from './median'

export const name = 'Take orders with 2,000 dishes and 600 orders on the device'

export default async function run(report: (line: string) => void): Promise<void> {
  const counter = openCounter()
  const dishes = fill(counter)
  await settled()

  const adding: number[] = []
  const ordering: number[] = []
  for (let round = 0; round < 20; round++) {
    await counter.ask(openCart)
    for (let line = 0; line < 10; line++) {
      const _id = dishes[(round * 97 + line * 13) % dishes.length]
      adding.push(await timeOf(counter, 'currentCart', (dispatch) => addDish(dispatch, { dish: { _id } })))
    }
    ordering.push(await timeOf(counter, 'initiateCreateOrderDetail', (dispatch) => placeOrder(dispatch, { pax: 2 })))
    await counter.ask(closeCart)
  }
  counter.close()
  report(`a dish into the cart, priced: ${median(adding).toFixed(2)} ms (at most 5)`)
  report(`an order made offline: ${median(ordering).toFixed(2)} ms (at most 20)`)
}

type Counter = ReturnType<typeof openCounter>
type Tap = (dispatch: AppDispatch) => unknown

/** From the tap until the field has its last value, and the screen its new bill. */
async function timeOf(counter: Counter, field: 'currentCart' | 'initiateCreateOrderDetail', tap: Tap) {
  const start = performance.now()
  tap(counter.store.dispatch)
  const before = counter.state.cartReducer[field]
  await new Promise<void>((resolve) => {
    const stop = counter.store.subscribe(() => {
      if (counter.state.cartReducer[field] === before) return
      stop()
      resolve()
    })
  })
  const { currentCart } = counter.state.cartReducer
  calculateOfflineCartBill2(currentCart!, counter.state.realmReducer.restaurantDetail!, null, 'corvana')
  return performance.now() - start
}

function fill({ realm }: Counter): string[] {
  return realm.write((edit) => {
    const created_at = Math.floor(Date.now() / 1000)
    for (let order = 0; order < 600; order++) {
      const items = Array.from({ length: 8 }, (_, line) => ({
        order_item_id: `${order}-${line}`,
        item_id: `dish${line}`,
        item_name: `Dish ${line}`,
        item_quantity: 1,
        item_price: 10,
        item_status: 1,
        itr: 1,
        created_at,
      }))
      const item_info = items.map(({ order_item_id }) => ({ itemId: order_item_id, price: 10, quantity: 1 }))
      const order_id = `order${order}`
      edit.create(order_detail, {
        order_id,
        order_no: `KLX7${order}`,
        order_seq: `7-${order}`,
        created_at,
        items,
        item_info,
      })
      edit.create(order_billing, { order_id, bill_total: 80, balance: 80, fees: [{ id: 'item_total', fee: 80 }] })
    }
    return Array.from(
      { length: 2000 },
      (_, dish) =>
        edit.create(menu_items, {
          id: `dish${dish}`,
          item_name: `Dish ${dish}`,
          status: 1,
          base_qty: 1,
          original_price: 10,
        })._id,
    )
  })
}
