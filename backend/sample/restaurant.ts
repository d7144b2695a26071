import { discount, rd } from '../../src/database/schema'
import { addCatalogue } from './catalogue'
import type { Setting } from './day'
import { addDiscounts } from './discounts'
import { addFloorPlan } from './floorPlan'
import { printerAddress, type House } from './house'
import { usualSettings } from './houses/settings'
import { Records } from './records'
import { addStaff } from './staff'
import { addTill } from './till'

const yearsOpen = 2

/** Everything that a sample restaurant keeps from day to day, and the setting in which its orders are taken. */
export function buildRestaurant(house: House, printerPort: number, now: number) {
  const lasting = new Records()
  const opened = now - yearsOpen * 365 * 86_400
  const menu = addCatalogue(lasting, house, opened, printerPort)
  addDiscounts(lasting, house, now, menu)
  addFloorPlan(lasting, house, opened)
  addStaff(lasting, house, opened)
  addTill(lasting, house.id, opened)

  const printer = printerAddress(printerPort, 0)
  const restaurant = lasting.add(rd, opened, {
    id: house.id,
    hq_id: house.hq_id,
    status: 1,
    // It stands where it is tried out: slips tell the time on the wall, and its day ends with that of its devices.
    time_zone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    printer,
    dkick_code: [27, 112, 0, 25, 250],
    open_items: menu.openItems,
    settings: usualSettings(printer, house),
    ...house.record,
  })
  const setting: Setting = { restaurant, menu, discounts: lasting.of(discount) }
  return { lasting, setting }
}
