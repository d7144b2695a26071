import { Chance } from '../backend/sample/random'
import { now, setServerBack, setTime } from './clock'
import type { Device } from './device'
import { happenings } from './happenings'
import type { Event, StepName } from './history'
import type { Till } from './page/app'
import type { Restaurant } from './restaurant'
import { findFaults, type Fault, type Sentence } from './rules'
import type { Doing } from './steps/step'

/** What broke, and how many events it took. */
export interface Ending {
  faults: Fault[]
  events: number
}

/** Lets a history happen in a restaurant, up to the first quiet moment at which a sentence doesn't hold. */
export async function play(
  restaurant: Restaurant,
  history: readonly Event[],
  notYet: readonly Sentence[],
): Promise<Ending> {
  const { devices } = restaurant
  const staff = new Staff()
  for (const [index, event] of history.entries()) {
    await staff.catchUp(devices, event.at)
    await pass(devices, event.at)
    const device = devices[event.device]
    if (event.what === 'quiet') {
      await quiet(restaurant)
      const faults = await findFaults(restaurant, notYet)
      if (faults.length) return { faults, events: index + 1 }
    } else if (isHappening(event.what)) {
      await happenings[event.what](restaurant, new Chance(event.chance), device)
    } else await staff.begin(device, event.what, event)
  }
  return { faults: [], events: history.length }
}

const isHappening = (what: string): what is keyof typeof happenings => Object.hasOwn(happenings, what)

interface OpenForm {
  till: Till
  doing: Doing
  /** When somebody goes on with it. */
  due: number
  lasts: number
}

/** What staff have begun at the tills and not finished yet. */
class Staff {
  private forms: OpenForm[] = []

  /** Nobody begins anything at a till on which a form stands open. */
  async begin(device: Device, step: StepName, event: Event): Promise<void> {
    const till = device.till ?? (await device.start())
    if (this.forms.some((form) => form.till === till)) return
    const doing = device.begin(step, new Chance(event.chance))
    if (doing && 'next' in doing) await this.goOn({ till, doing, due: event.at, lasts: event.lasts })
    else await doing
    await till.rest()
  }

  /** Goes on with all forms for which it is time by then. */
  async catchUp(devices: readonly Device[], time: number): Promise<void> {
    for (;;) {
      // What stood on a page that has ended is gone.
      this.forms = this.forms.filter(({ till }) => devices.some((device) => device.till === till))
      const [next] = this.forms.toSorted((one, other) => one.due - other.due)
      if (!next || next.due > time) return
      this.forms.splice(this.forms.indexOf(next), 1)
      await pass(devices, next.due)
      await this.goOn(next)
      await next.till.rest()
    }
  }

  private async goOn(form: OpenForm): Promise<void> {
    const { done } = await form.doing.next()
    if (!done) this.forms.push({ ...form, due: form.due + form.lasts })
  }
}

async function pass(devices: readonly Device[], time: number): Promise<void> {
  await calm(devices)
  setTime(Math.max(time * 1000, now()))
}

/**
 * Waits until devices that are online have sent what they wrote, and no more news comes. Minutes may pass until the next
 * event, and nothing is on its way for so long.
 */
async function calm(devices: readonly Device[]): Promise<void> {
  const isCalm = ({ till, isOnline, heardAt }: Device) =>
    !till || !isOnline || (till.isSent() && performance.now() - heardAt > 3)
  const patience = performance.now() + 100
  while (performance.now() < patience && !devices.every(isCalm)) await pause()
}

/** Starts and connects all devices, and waits until each has what all others and the server have. */
async function quiet({ devices, printers }: Restaurant): Promise<void> {
  setServerBack(0)
  for (const device of devices) {
    if (!device.till) await device.start()
    device.setOnline(true)
  }
  await comeIntoStep(devices)
  for (const { till } of devices) await till!.rest()
  // Whatever staff have given up is asked for again when the line comes back, and after an hour for the last time.
  const atBank = devices.filter(({ till }) => till!.isAtBank())
  if (atBank.length) setTime(now() + 3_700_000)
  for (const { till } of atBank) for (const isThere of [false, true]) till!.hearOfNetwork(isThere)
  // A till that was away for days has many dockets for a slow printer.
  const end = performance.now() + 15_000
  const isBusy = ({ till }: Device) => till!.isAtBank() || till!.isPrinting()
  const isUnderWay = () => performance.now() < end && (devices.some(isBusy) || printers.areBusy)
  do {
    for (; isUnderWay(); await pause()) if (printers.areBusy) setTime(now() + 10_000)
    // By now the printers have had their say, and staff hear of what they lost and may have it printed again.
    for (const { till } of devices) await till!.rest()
    // The server has noted what its services were asked for, and so all have news once more.
    await comeIntoStep(devices)
  } while (isUnderWay())
}

async function comeIntoStep(devices: readonly Device[]): Promise<void> {
  const patience = performance.now() + 60_000
  const sent = async () => {
    while (!devices.every(({ till }) => till!.isSent())) {
      if (performance.now() > patience) throw new Error('The devices and the server don’t come into step')
      await pause()
    }
  }
  // What arrives may make a till write once more.
  for (let round = 0; round < 2; round++) {
    await sent()
    for (const { till } of devices) till!.leaveMark()
    await sent()
  }
}

const pause = () => new Promise((resolve) => setTimeout(resolve, 1))
