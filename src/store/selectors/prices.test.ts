import { expect, test } from 'vitest'
import { ActionCreators as action, configureStore } from '..'
import { menu_items, oc, rd } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { chooseOrderType } from '../commands'
import { selectCartBill, selectDishPrice, selectLinePrice } from './prices'

const dish = newRecord(menu_items, { original_price: 10, di_dp: 10, ta_dp: 20 })
const line = { quantity: 1, original_price: 10, price: 9, takeaway_price: 8 }

test.each([
  [{ order_type: 0, platform: 'corvana' }, 9],
  [{ order_type: 2, platform: 'corvana' }, 8],
  [{ order_type: 2, id: 'couriers', platform: null }, 10],
])('tile, line and bill agree on the price for %o', (entry, price) => {
  const { dispatch, getState } = configureStore()
  const cart = newRecord(oc, { order_type: entry.order_type, cart_items: [line] })
  chooseOrderType(dispatch, { entry })
  dispatch(action.setRestaurantDetail(newRecord(rd, { country_code: 'MY' })))
  dispatch(action.setCurrentCart(cart))
  const bill = selectCartBill(getState(), 0, 0)
  expect([selectDishPrice(getState(), dish), selectLinePrice(getState(), cart.cart_items[0])]).toEqual([price, price])
  expect(bill?.bill_total).toBe(price)

  dispatch(action.checkInternet(false))
  expect(selectCartBill(getState(), 0, 0)).toBe(bill)
})
