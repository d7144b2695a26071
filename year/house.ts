import type { House } from '../backend/sample/house'
import { dapurPandan } from '../backend/sample/houses/dapurPandan'
import { usualSettings } from '../backend/sample/houses/settings'
import { warungKemangi } from '../backend/sample/houses/warungKemangi'
import type { Chance } from '../backend/sample/random'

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
  const hasCounters = chance.happens(0.5)
  const hasSteps = chance.happens(0.6)
  const devices = Array.from({ length: 2 + chance.below(2) }, (_, place) => ({
    id: `${id}-device-${place + 1}`,
    account: chance.happens(0.25) ? 1 : 0,
  }))
  const house: InventedHouse = {
    ...model,
    id,
    hq_id: `${id}0`,
    login: { email: `owner@${id}.example`, password: 'open-sesame' },
    closesAnyTime: true,
    devices,
    drawers: [],
  }
  const { global, ...settings } = usualSettings('', house)
  const separate = Math.ceil(devices.length / (1 + chance.below(2)))
  const counters = Array.from({ length: hasCounters ? separate : 0 }, (_, place) => ({
    counter_name: `Counter ${place + 1}`,
    status: 1,
    device_ids: devices.filter((_device, index) => index % separate === place).map((device) => device.id),
  }))
  return {
    ...house,
    // A new counter has no drawer's record yet.
    drawers: chance.happens(0.1) ? [] : hasCounters ? counters.map(({ counter_name }) => counter_name) : [''],
    record: {
      ...model.record,
      ruid: `y${id}`,
      receipt_printers: counters,
      settings: {
        ...settings,
        global: {
          ...global,
          last_active_feature: 0,
          multiple_cashier: hasCounters ? 1 : 0,
          mark_order_prepared_user: hasSteps ? 0 : 1,
          paid_order_complete: hasSteps ? 0 : 1,
          mark_order_prepared: hasSteps ? 0 : 1,
        },
      },
    },
  }
}
