/*
 * Once a minute, goes through `houses` and moves accepted orders for later to `Confirmed` when
 * their cooking time has come. Orders keep their status until then, so a pass that fails is made
 * up for by a later one.
 */
import type { Pool } from 'pg'
import { nowInSeconds } from '../../src/common/clock'
import { ItemStatus, OrderStatus } from '../../src/common/orderStatus'
import { order_detail } from '../../src/database/schema'
import { isDatabaseAway } from '../postgres'
import { houses } from '../sample'
import { writeAsServer } from '../sync'
import { tellTrouble } from '../trouble'

const lookEvery = 60_000
const secondsToCook = 30 * 60

/** Devices offer no step for an accepted order for later: it joins the running ones when it is time to cook. */
export function watchScheduledOrders(pool: Pool): { close(): void } {
  const timer = setInterval(() => {
    releaseScheduledOrders(pool, nowInSeconds()).catch((cause) => {
      if (!isDatabaseAway(cause)) tellTrouble('Orders for later are stuck:', cause)
    })
  }, lookEvery)
  return { close: () => clearInterval(timer) }
}

export async function releaseScheduledOrders(pool: Pool, now: number): Promise<void> {
  for (const { id } of houses) {
    await writeAsServer(pool, id, (edit) => {
      for (const order of edit.objects(order_detail, { order_status: OrderStatus.ScheduledConfirmed })) {
        // An order for 10,000 is held until `now` reaches 8,200, which is 1,800 seconds earlier.
        // One without a time counts as 0 and is released at once.
        if ((order.time_epoch ?? 0) - secondsToCook > now) continue
        order.order_status = OrderStatus.Confirmed
        for (const dish of order.items) if (dish.item_status === ItemStatus.New) dish.item_status = ItemStatus.Accepted
      }
    })
  }
}
