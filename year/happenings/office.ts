import { Chance } from '../../backend/sample/random'
import { writeAsServer, type Editor } from '../../backend/sync'
import { discount, kitchen_counter, menu_items, rd } from '../../src/database/schema'
import type { Restaurant } from '../restaurant'

/** What the owner changes in the back office while guests are eating. */
const changes: ((edit: Editor, chance: Chance) => void)[] = [
  function raisePrices(edit, chance) {
    for (const dish of edit.objects(menu_items)) {
      if (dish.original_price && chance.happens(0.2)) dish.price = dish.original_price = dish.original_price * 2
    }
  },
  function takeOffMenu(edit, chance) {
    const dish = chance.pick(edit.objects(menu_items, { status: 1 }))
    if (dish) dish.status = 0
  },
  function editPromotions(edit, chance) {
    for (const each of edit.objects(discount)) {
      Object.assign(each, { value: 1 + chance.below(30), min_amount: chance.below(100) })
    }
  },
  function closeKitchenCounter(edit, chance) {
    const [first, ...others] = edit.objects(kitchen_counter, { status: 1 })
    if (first && others.length) chance.pick(others).status = 0
  },
  function moveDevice(edit, chance) {
    const counters = edit.objects(rd)[0].receipt_printers
    const device = chance.pick(counters.flatMap(({ device_ids }) => device_ids))
    if (!device) return
    for (const counter of counters) counter.device_ids = counter.device_ids.filter((id) => id !== device)
    chance.pick(counters).device_ids.push(device)
  },
  function renameCounter(edit, chance) {
    const counter = chance.pick(edit.objects(rd)[0].receipt_printers)
    if (counter) counter.counter_name += ' anew'
  },
]

export async function changeInOffice({ pool, house }: Restaurant, chance: Chance): Promise<void> {
  const change = chance.pick(changes)
  const seed = chance.below(2 ** 31)
  // The block may run more than once.
  await writeAsServer(pool, house.id, (edit) => change(edit, new Chance(seed)))
}
