import type { DiscountPlan } from '../backend/sample/house'
import type { House } from '../backend/sample/house'
import { dapurPandan } from '../backend/sample/houses/dapurPandan'
import { usualSettings } from '../backend/sample/houses/settings'
import { warungKemangi } from '../backend/sample/houses/warungKemangi'
import type { Chance } from '../backend/sample/random'
import type { InputOf, rd } from '../src/database/schema'

/** What differs from house to house besides its menu, and where its devices stand. */
export interface InventedHouse extends House {
  /** The account that each device is logged in with, as its place among the staff. */
  devices: { id: string; account: number }[]
  /** Billing counters whose drawer has been in use. */
  drawers: string[]
}

/** A restaurant as nobody has set one up yet, but somebody may. */
export function inventHouse(id: string, chance: Chance): InventedHouse {
  const model = chance.pick([dapurPandan, warungKemangi])
  const devices = Array.from({ length: 2 + chance.below(2) }, (_, place) => ({
    id: `${id}-device-${place + 1}`,
    account: chance.happens(0.25) ? 1 : 0,
  }))
  const counters = chance.happens(0.5) ? standAtCounters(devices, chance) : []
  const house = {
    ...model,
    id,
    hq_id: `${id}0`,
    closesAnyTime: chance.happens(0.8) || undefined,
    discounts: [...(chance.happens(0.5) ? model.discounts : []), ...countedPromotions(chance)],
    floors: chance.happens(0.1) ? [] : model.floors,
    devices,
    // A new counter has no drawer's record yet.
    drawers: chance.happens(0.1) ? [] : counters.length ? counters.map(({ counter_name }) => counter_name) : [''],
  }
  const { global, ...settings } = usualSettings('', house)
  const choices = chooseSettings(chance)
  return {
    ...house,
    record: {
      ...model.record,
      ...chooseCharges(model.record, chance),
      ruid: `y${id}`,
      receipt_printers: counters,
      settings: { ...settings, global: { ...global, ...choices, multiple_cashier: counters.length ? 1 : 0 } },
    },
  }
}

/** They fit every order, but only so many of them, and only some of each guest. */
const countedPromotions = (chance: Chance): DiscountPlan[] =>
  [5, 10, 15].map((value) => ({
    code: `FIRST GUESTS ${value}%`,
    discount_type: 'percentage',
    value,
    coupon_limit: { enabled: 1, total_coupons: chance.pick([3, 30]), customer_coupons: chance.pick([0, 1, 5]) },
  }))

/** One or two devices at each billing counter. */
function standAtCounters(devices: InventedHouse['devices'], chance: Chance) {
  const count = Math.ceil(devices.length / (1 + chance.below(2)))
  return Array.from({ length: count }, (_, place) => ({
    counter_name: `Counter ${place + 1}`,
    status: 1,
    device_ids: devices.filter((_device, index) => index % count === place).map((device) => device.id),
  }))
}

function chooseSettings(chance: Chance) {
  const flag = (share: number) => Number(chance.happens(share))
  const hasSteps = chance.happens(0.6)
  return {
    // Heartbeats would only take time.
    last_active_feature: 0,
    mark_order_prepared: hasSteps ? 0 : flag(0.7),
    mark_order_prepared_user: hasSteps ? 0 : 1,
    paid_order_complete: hasSteps ? 0 : flag(0.7),
    enable_pre_paid_order: flag(0.3),
    pre_paid_order: 1 + chance.below(3),
    separate_unpaid_paid_tab: flag(0.2),
    lock_screen: flag(0.7),
  }
}

/** Taxes and charges as high as anywhere, and totals rounded in every way. */
function chooseCharges({ fees, base_roundoff }: InputOf<typeof rd>, chance: Chance): InputOf<typeof rd> {
  const rates = [0, 5, 6, 7.5, 10, 11]
  return {
    fees: fees!.map((fee) => ({
      ...fee,
      status: Number(chance.happens(0.8)),
      data: fee!.type === 'percentage' ? { percentage_amount: chance.pick(rates) } : fee!.data,
    })),
    base_roundoff: chance.pick([base_roundoff!, base_roundoff! * 2, base_roundoff! * 10]),
    roundup: chance.happens(0.2),
    round_off_close: chance.pick([0, 0, 0, 1, 7]),
  }
}
