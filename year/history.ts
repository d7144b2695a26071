import type { Chance } from '../backend/sample/random'
import type { InventedHouse } from './house'
import type { steps } from './steps'

type Steps = typeof steps
export type StepName = { [Area in keyof Steps]: `${Area}.${keyof Steps[Area] & string}` }[keyof Steps]

type Happening =
  /** Each of the step's forms stays open for so many seconds. */
  | { what: 'step'; device: number; step: StepName; lasts: number }
  | { what: 'guest' }
  /** It answers for a card in the terminal, perhaps late. */
  | { what: 'bank' }
  | { what: 'morning' }
  | { what: 'quiet' }
  | { what: 'powerCut' }
  | { what: 'clockSet' }
  | { what: 'offline'; device: number }
  | { what: 'online'; device: number }
  | { what: 'end'; device: number }

/** One thing that happens, at a second of the calendar. `chance` decides what it is done to. */
export type Event = Happening & { at: number; chance: number }

export type StepEvent = Extract<Event, { what: 'step' }>

/** How often each step is taken, in parts of all. */
const shares: Record<StepName, number> = {
  'orders.show': 4,
  'orders.takeOrder': 8,
  'orders.takeRound': 4,
  'orders.voidUnits': 2,
  'orders.moveGuests': 1,
  'orders.giveDiscount': 1,
  'orders.addTopup': 1,
  'kitchen.moveOn': 6,
  'kitchen.serve': 14,
  'payments.settle': 10,
  'payments.askTerminal': 4,
  'payments.deletePayment': 1,
  'cash.open': 4,
  'cash.close': 2,
  'cash.putIn': 1,
  'cash.takeOut': 1,
  'endings.decline': 1,
  'endings.deleteOrder': 1,
  'endings.revert': 1,
  'endings.refund': 1,
}
const bag = Object.entries(shares).flatMap(([step, share]) => Array<StepName>(share).fill(step as StepName))

const hour = 3600
/** How long a form stays open: mostly as long as it takes, at times until somebody remembers it. */
const patience = [20, 20, 60, 60, 600, 2 * hour, 14 * hour]
const day = 24 * hour

/** All that happens in so many days: a flat list, made before anything of it happens. */
export function writeHistory(house: InventedHouse, chance: Chance, days: number, start: number): Event[] {
  const events: Event[] = []
  const add = (at: number, happening: Happening) => events.push({ ...happening, at, chance: chance.below(2 ** 31) })
  const device = () => chance.below(house.devices.length)
  for (let morning = start + 10 * hour; days > 0; days--, morning += day) {
    if (chance.happens(0.15)) continue
    const turns = 5 + chance.below(30)
    let at = morning
    add(at, { what: 'morning' })
    const hasPowerCut = chance.happens(0.05)
    if (hasPowerCut) add(at, { what: 'powerCut' })
    for (let turn = 0; turn < turns; turn++) {
      at += 5 + chance.below(((13 * hour) / turns) * 2)
      const luck = chance.next()
      if (luck < 0.04) add(at, { what: 'offline', device: device() })
      else if (luck < 0.1) add(at, { what: 'online', device: device() })
      else if (luck < 0.12) add(at, { what: 'end', device: device() })
      else if (luck < 0.17) add(at, { what: 'guest' })
      else if (luck < 0.21) add(at, { what: 'bank' })
      else add(at, { what: 'step', device: device(), step: chance.pick(bag), lasts: chance.pick(patience) })
    }
    if (hasPowerCut) add(at, { what: 'clockSet' })
    // On other evenings devices stay off, or without a network.
    if (chance.happens(0.6) || days === 1) add(at + 1800, { what: 'quiet' })
  }
  return events
}
