import { expect, test } from 'vitest'
import { sum } from '../src/billing/amounts'
import { order_detail, type Order } from '../src/database/schema'
import { setFault } from './paper'
import { openRestaurant } from './restaurant'
import { button, openTable, panel, popup, voidDish } from './staff'

const restaurant = await openRestaurant()

test('the kitchen hears of a void by staff who did not know that others accept the dish', async () => {
  const tablets = [await restaurant.tabletOf('owner'), await restaurant.tabletOf('manager')]
  const [voids, accepts] = tablets
  const orders = [
    {
      table: '3',
      dish: 'Nasi Lemak Ayam Berempah',
      printed: '(N01) NASI LEMAK AYAM BEREMPAH 1',
      withoutNetwork: voids,
    },
    {
      table: 'V4',
      dish: 'Char Kuey Teow Telur Itik',
      printed: '(M02) CHAR KUEY TEOW TELUR ITIK 1',
      withoutNetwork: accepts,
    },
  ]
  for (const { table, dish, printed, withoutNetwork } of orders) {
    await restaurant.tryOut('order')
    for (const tablet of tablets) await openTable(tablet, table)
    await withoutNetwork.context().setOffline(true)
    await voidDish(voids, dish, 'Dish Out Of Stock')
    await button(panel(accepts), 'Accept').tap()
    await button(panel(accepts), 'Start Preparing').waitFor()
    await withoutNetwork.context().setOffline(false)
    await restaurant.prints('Kitchen', [`TABLE NO: ${table}`, printed])
    await restaurant.prints('Kitchen', ['VOID ITEM', `TABLE NO: ${table}`, printed])
  }
  expect((await restaurant.paperLeft()).filter((slip) => slip.includes('VOID'))).toEqual([])
})

test('what the server has accepted while the kitchen has no paper is printed before what is off', async () => {
  const waiter = await restaurant.tabletOf('owner')
  await setFault(restaurant.address, 'Kitchen', 'paper')
  await restaurant.tryOut('accepted-order')
  const orders = await restaurant.records(order_detail)
  const { table_no, items } = orders.toSorted((one, other) => other.created_at! - one.created_at!)[0]
  const [{ item_code, item_name, item_quantity }] = items
  await openTable(waiter, table_no!)
  await voidDish(waiter, item_name!, 'Dish Out Of Stock')
  await setFault(restaurant.address, 'Kitchen', 'none')
  const dish = `(${item_code}) ${item_name!.toUpperCase()}`
  await restaurant.prints('Kitchen', [`TABLE NO: ${table_no}`, `${dish} ${item_quantity}`])
  await restaurant.prints('Kitchen', ['VOID ITEM', `TABLE NO: ${table_no}`, `${dish} 1`])
})

test('the kitchen reads that the dishes of a deleted order are off, and nothing of one that it has not read', async () => {
  const manager = await restaurant.tabletOf('manager')
  const takeOrder = async () => {
    await restaurant.tryOut('accepted-order')
    const orders = await restaurant.records(order_detail)
    return orders.toSorted((one, other) => other.created_at! - one.created_at!)[0]
  }
  const slipsOf = async ({ order_seq }: Order) =>
    (await restaurant.paperLeft()).filter((slip) => slip.includes(`ORDER NO: #${order_seq}\n`))
  const deleteOrder = async ({ table_no }: Order) => {
    await openTable(manager, table_no!)
    await button(panel(manager), 'Delete Order').tap()
    await button(popup(manager), 'Delete').tap()
    await manager.getByText('Order deleted successfully').waitFor()
  }
  const setFaults = (fault: 'paper' | 'none') =>
    Promise.all(['Kitchen', 'Grill', 'Bar', 'Desserts'].map((name) => setFault(restaurant.address, name, fault)))

  const read = await takeOrder()
  await expect.poll(() => slipsOf(read)).not.toEqual([])
  await deleteOrder(read)
  const isOff = async ({ item_name }: Order['items'][number]) =>
    (await slipsOf(read)).some((slip) => slip.startsWith('VOID ITEM') && slip.includes(item_name!.toUpperCase()))
  await expect.poll(() => Promise.all(read.items.map(isOff))).toEqual(read.items.map(() => true))

  await setFaults('paper')
  const unread = await takeOrder()
  await deleteOrder(unread)
  await setFaults('none')
  const next = await takeOrder()
  await expect.poll(() => slipsOf(next)).not.toEqual([])
  // A printer that is busy when it is first asked gets its docket before it can say that it has no paper.
  const asksFor = (slip: string) => (slip.startsWith('VOID ITEM') ? -1 : 1)
  await expect.poll(async () => sum(await slipsOf(unread), asksFor)).toBe(0)
})
