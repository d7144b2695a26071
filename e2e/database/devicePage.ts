import { AppConstants } from '../../src/common/appConstants'
import { nowInSeconds } from '../../src/common/clock'
import { openRealm } from '../../src/database/engine/openRealm'
import type { Realm } from '../../src/database/engine/realm'
import { restaurantSubscriptions } from '../../src/database/restaurantSubscriptions'
import { cash_mgt, cash_mgt_entry, order_detail, SyncedSchemas, type Order } from '../../src/database/schema'
import { newRecord } from '../../src/database/schema/records'
import { settleBills } from '../../src/database/settleBills'
import { openRecordFile } from '../../src/platform/recordFiles'
import { openSocket } from './openSocket'

/** A device without screens: the database alone, driven by a test from outside the page. */
export interface Device {
  open(options: { syncUrl: string; token: string; restaurant: string; group: string }): Promise<void>
  realm: Realm
  /** Writes again and again, and tells of each write when the app would show it. */
  work(): void
  stop(): void
  /** Marks of all writes on the device, and what they have put into the drawer. */
  marks(): { marks: string[]; cash: number }
}

declare global {
  interface Window {
    isLoaded: true
    device: Device
    acknowledge(mark: string): Promise<void>
  }
}

let stopWork = () => {}

window.isLoaded = true
window.device = {
  realm: null as never,
  async open({ syncUrl, token, restaurant, group }) {
    const realm = await openRealm({
      path: 'device',
      schema: SyncedSchemas,
      token,
      settle: settleBills,
      openFile: openRecordFile,
      openSocket: (listener) => openSocket(syncUrl, listener),
      events: () => ({
        onError: (error) => console.error(String(error)),
        onLoggedOut() {},
        onDiskFailure: console.error,
        onBeforeReset() {},
        onAfterReset() {},
        onResetFailed() {},
        onProgress() {},
      }),
    })
    await realm.subscribe(restaurantSubscriptions(restaurant, group))
    this.realm = realm
  },
  work() {
    const waiting = new Set<string>()
    // The list that it is given, as the screens are: a new one would have writes that aren't on the disk yet.
    const removeListener = this.realm.objects(order_detail).addListener((orders) => {
      for (const mark of marksOf(orders)) if (waiting.delete(mark)) void window.acknowledge(mark)
    })
    // On a busy machine the devices would write faster than the server takes in, and never come into step.
    let unsent = 0
    const timer = setInterval(() => {
      if (this.realm.isSent) unsent = 0
      if (++unsent > 100) return
      const mark = crypto.randomUUID()
      waiting.add(mark)
      // All devices work on the latest orders, each with a few dishes, and on the one drawer.
      const latest = this.realm.objects(order_detail).records.slice(-3)
      const { _id } = latest[Math.floor(Math.random() * latest.length)]
      const [drawer] = this.realm.objects(cash_mgt).records
      this.realm.write((edit) => {
        if (Math.random() < 0.3) edit.create(order_detail, { ...ofRestaurant, order_id: mark })
        else edit.objectForPrimaryKey(order_detail, _id)!.items.push(newRecord(itemType, { order_item_id: mark }))
        const { counter_name } = drawer
        edit.create(cash_mgt_entry, {
          ...ofRestaurant,
          counter_name,
          type: AppConstants.kCashIn,
          amount: 1,
          created_at: nowInSeconds(),
        })
        edit.objectForPrimaryKey(cash_mgt, drawer._id)!.cash_in_drawer! += 1
      })
    }, 50)
    stopWork = () => {
      clearInterval(timer)
      removeListener()
    }
  },
  stop: () => stopWork(),
  marks() {
    const [drawer] = this.realm.objects(cash_mgt).records
    return { marks: marksOf(this.realm.objects(order_detail).records).sort(), cash: drawer.cash_in_drawer! }
  },
}

const ofRestaurant = { restaurant_id: '1201' }
const itemType = order_detail.fields.items.list

const marksOf = (orders: readonly Order[]): string[] =>
  orders.flatMap(({ order_id, items }) => [order_id!, ...items.map((item) => item.order_item_id!)])
