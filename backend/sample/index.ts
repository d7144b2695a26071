/*
 * Sets up the sample restaurants and renews their day when they have been idle. On the first start
 * it stores the payment methods, then the lasting records and an account for each house; later
 * starts only move the printers to the current port. Either way it then reads where the books
 * stand, and if the last event is long enough ago it clears open orders, closes the old drawer,
 * adds a new day and opens the drawer with that day's cash. The edits to one house go through a
 * single server write.
 */
import type { Pool } from 'pg'
import { shiftsOf } from '../../src/common/cashShift'
import { runningStatuses, scheduledStatuses } from '../../src/common/orderStatus'
import { newUuid } from '../../src/common/randomText'
import { journalSince } from '../../src/database/lasting'
import { cash_mgt, cash_mgt_entry, cash_report, order_billing, order_detail } from '../../src/database/schema'
import { newObjectId, objectIdAt } from '../../src/database/schema/objectId'
import { createAccount } from '../accounts'
import { writeAsServer, type Editor } from '../sync'
import { addDay, lastNumberOfDay, type Past } from './day'
import type { House } from './house'
import { dapurPandan } from './houses/dapurPandan'
import { pandanExpress } from './houses/pandanExpress'
import { warungKemangi } from './houses/warungKemangi'
import { addPaymentMethods } from './paymentMethods'
import { keepPrinterPort, lastPrinterPort, movePrinters } from './printers'
import { Records } from './records'
import { buildRestaurant } from './restaurant'
import { staffId } from './staff'
import { codesOfTill, lastRenewal } from './till'

export const houses = [dapurPandan, warungKemangi, pandanExpress]

/** Seconds without an order or a cash entry after which a start finds the evening over. */
const eveningEndsAfter = 3 * 3600

/** Sets up the sample restaurants on the first start, and fills them with guests again whenever they have lain idle. */
export async function openSampleRestaurants(pool: Pool, printerPort: number): Promise<void> {
  const now = Math.floor(Date.now() / 1000)
  // Asked once, before the loop: the first house's new account must not make the next house look
  // set up already.
  const { rowCount } = await pool.query('select 1 from accounts limit 1')
  if (!rowCount) await shareMethods(pool, now)
  // Must be read before the new port is kept at the end, as the printers are moved from the old
  // one to the new.
  const lastPort = await lastPrinterPort(pool)
  for (const house of houses) {
    const { lasting, setting } = buildRestaurant(house, printerPort, now)
    await writeAsServer(pool, house.id, (edit) => {
      if (!rowCount) lasting.createIn(edit)
      else movePrinters(edit, lastPort, printerPort)
      // Taken before the open orders are deleted, so that today's new orders are numbered after
      // those too.
      const past = pastOf(edit, now)
      // With a last event at 22:00, a start at 00:30 changes nothing more, while one at 09:00
      // begins a new day.
      if (now - past.end < eveningEndsAfter) return
      clearOpenOrders(edit)
      // Has to come before the drawer is opened, which overwrites the opening time and the cash
      // that the closing entry needs.
      closeDrawer(edit, house, past.end)
      const today = new Records()
      const { openedAt, inDrawer } = addDay(today, house, setting, now, past)
      today.createIn(edit)
      openDrawer(edit, house, openedAt, inDrawer)
    })
    if (!rowCount) await openAccount(pool, house)
  }
  await keepPrinterPort(pool, printerPort)
}

/** What a newcomer needs to try the system. */
export function describeLogins(): string {
  return houses
    .map(({ record, login, staff, isWebMode }) => {
      const pins = staff.slice(0, 4).map(({ name, role, pin }) => `${pin} ${name} (${role})`)
      const next = isWebMode ? 'works in the web back office alone, without PINs' : `staff PINs: ${pins.join(', ')}`
      return `  ${record.name}: ${login.email}, password ${login.password}\n    ${next}`
    })
    .join('\n')
}

const openAccount = (pool: Pool, house: House) =>
  createAccount(pool, {
    ...house.login,
    pin: house.staff[0].pin,
    user_id: staffId(house, 0),
    restaurant_id: house.id,
    hq_id: house.hq_id,
    role: 'rest_admin',
  })

async function shareMethods(pool: Pool, now: number): Promise<void> {
  const methods = new Records()
  addPaymentMethods(methods, now)
  await writeAsServer(pool, dapurPandan.id, (edit) => methods.createIn(edit))
}

function pastOf(edit: Editor, now: number): Past {
  const recent = { _id: { atLeast: objectIdAt((now - 86_400) * 1000) } }
  const events = [...edit.objects(order_detail, recent), ...edit.objects(cash_mgt_entry, recent)]
  const happened = [lastRenewal(edit), ...events.map(({ created_at }) => created_at ?? 0)]
  // A device may have stored a time that is yet to come.
  const times = happened.filter((time) => time <= now)
  // With nothing to go by, the end is 0, which counts as long idle.
  return { end: Math.max(0, ...times), lastNumber: lastNumberOfDay(edit, now), code: codesOfTill(edit).at(-1) }
}

/** Sample orders that nobody finished would stand on the floor for ever. */
function clearOpenOrders(edit: Editor): void {
  const order_status = [...runningStatuses, ...scheduledStatuses]
  const codes = codesOfTill(edit)
  for (const order of edit.objects(order_detail, { order_status })) {
    // Only orders numbered with a code of the till are cleared; those that other devices numbered
    // stay.
    if (!codes.includes(order.order_seq?.split('-')[0] ?? '')) continue
    for (const bill of edit.objects(order_billing, { order_id: order.order_id })) edit.delete(order_billing, bill._id)
    edit.delete(order_detail, order._id)
  }
}

/** Nobody has closed the cashier of the last evening: its cash would be in no report. */
function closeDrawer(edit: Editor, { id }: House, eveningEnd: number): void {
  const [drawer] = edit.objects(cash_mgt, { restaurant_id: id })
  // Without an opening time there is no shift to close.
  if (!drawer?.active_epoch) return
  const journal = journalSince(drawer.active_epoch, (where) => edit.objects(cash_mgt_entry, where))
  const latest = shiftsOf(journal, drawer).at(-1)?.entries.at(-1)
  const place = { restaurant_id: id, counter_name: drawer.counter_name, device_id: drawer.device_id }
  // The last evening may be weeks ago.
  const created_at = Math.max(eveningEnd, latest?.created_at ?? drawer.active_epoch)
  const { txn_id } = edit.create(cash_mgt_entry, {
    // The books of a day are read by the age of their records.
    _id: newObjectId(created_at * 1000),
    ...place,
    type: 'close-cashier',
    amount: drawer.cash_in_drawer,
    reason: 'EOD Update',
    staff_name: latest?.staff_name,
    txn_id: newUuid(),
    created_at,
    open_cashier_epoch: drawer.active_epoch,
  })
  // The report refers to the closing entry by its txn_id, so the entry is created first.
  edit.create(cash_report, { ...place, close_cashier_txn_id: txn_id, created_at, cash_count_enabled: 0 })
  Object.assign(drawer, { active_epoch: null, cash_in_drawer: 0 })
}

function openDrawer(edit: Editor, { id }: House, openedAt: number, inDrawer: number): void {
  const [drawer] = edit.objects(cash_mgt, { restaurant_id: id })
  const state = { active_epoch: openedAt, cash_in_drawer: inDrawer }
  // An existing drawer keeps its counter name and device.
  if (drawer) Object.assign(drawer, state)
  else edit.create(cash_mgt, { ...state, restaurant_id: id, counter_name: '', device_id: '' })
}
