import type { Chance } from '../backend/sample/random'
import type { happenings } from './happenings'
import type { InventedHouse } from './house'
import type { steps } from './steps'

type Steps = typeof steps
export type StepName = { [Area in keyof Steps]: `${Area}.${keyof Steps[Area] & string}` }[keyof Steps]

/**
 * One thing that happens, at a second of the calendar: a step that staff take at a device, anything else, or a quiet
 * moment. `chance` decides what it is done to.
 */
export interface Event {
  at: number
  what: StepName | keyof typeof happenings | 'quiet'
  device: number
  chance: number
  /** Each of the step's forms stays open for so many seconds. */
  lasts: number
}

/** How often it happens, in parts of all. */
const shares: Record<Exclude<Event['what'], 'quiet' | 'morning'>, number> = {
  'orders.show': 4,
  'orders.takeOrder': 8,
  'orders.takeRound': 4,
  'orders.voidUnits': 4,
  'orders.putBack': 3,
  'orders.discountDish': 1,
  'orders.moveGuests': 1,
  'orders.giveDiscount': 1,
  'orders.givePromotion': 4,
  'orders.addTopup': 1,
  'kitchen.moveOn': 6,
  'kitchen.serve': 14,
  'payments.settle': 10,
  'payments.settleTogether': 2,
  'payments.settleShare': 2,
  'payments.askTerminal': 4,
  'payments.deletePayment': 1,
  'online.showCode': 4,
  'online.redeemVoucher': 2,
  'bills.split': 2,
  'bills.print': 4,
  'cash.open': 4,
  'cash.close': 2,
  'cash.putIn': 1,
  'cash.takeOut': 1,
  'endings.decline': 1,
  'endings.deleteOrder': 3,
  'endings.revert': 1,
  'endings.refund': 1,
  'endings.giveBack': 2,
  'staff.signIn': 1,
  guest: 5,
  guestRound: 2,
  bank: 6,
  office: 1,
  offline: 4,
  online: 6,
  end: 2,
  deaf: 6,
  update: 4,
  serverForgets: 3,
  lostAnswer: 2,
  lostDatabase: 1,
  wrongClock: 1,
  powerCut: 1,
  serverDies: 1,
  databaseDies: 1,
  backUp: 1,
}
const bag = Object.entries(shares).flatMap(([what, share]) => Array(share).fill(what) as Event['what'][])

const hour = 3600
/** How long a form stays open: mostly as long as it takes, at times until somebody remembers it. */
const patience = [20, 20, 60, 60, 600, 2 * hour, 14 * hour]
const day = 24 * hour

/** All that happens in so many days: a flat list, made before anything of it happens. */
export function writeHistory(house: InventedHouse, chance: Chance, days: number, start: number): Event[] {
  const events: Event[] = []
  // Most restaurants never need an old copy of their data, and must keep all promises.
  const hasBadDisk = chance.happens(0.2)
  const add = (at: number, what: Event['what']) =>
    events.push({
      at,
      what,
      device: chance.below(house.devices.length),
      chance: chance.below(2 ** 31),
      lasts: chance.pick(patience),
    })
  for (let morning = start + 10 * hour; days > 0; days--, morning += day) {
    if (chance.happens(0.15)) continue
    const turns = 5 + chance.below(30)
    let at = morning
    add(at, 'morning')
    for (let turn = 0; turn < turns; turn++) {
      at += 5 + chance.below(((13 * hour) / turns) * 2)
      const what = chance.pick(bag)
      if (what !== 'backUp' || hasBadDisk) add(at, what)
    }
    // On other evenings devices stay off, or without a network.
    if (chance.happens(0.6) || days === 1) add(at + 1800, 'quiet')
  }
  return events
}
