import { Chance } from '../backend/sample/random'
import { releaseScheduledOrders } from '../backend/services/scheduledOrders'
import { now, setTime } from './clock'
import type { Device } from './device'
import { takeGuestOrder } from './guests'
import type { Event } from './history'
import type { Till } from './page/app'
import type { Restaurant } from './restaurant'
import { findFaults, type Fault, type Sentence } from './rules'
import type { Doing, Step } from './steps/step'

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
  const { devices, pool } = restaurant
  const staff = new Staff()
  for (const [index, event] of history.entries()) {
    await calm(devices)
    setTime(Math.max(event.at * 1000, now()))
    const chance = new Chance(event.chance)
    switch (event.what) {
      case 'step':
        await staff.comeTo(devices[event.device], (device) => device.begin(event.step, chance))
        break
      case 'guest':
        await takeGuestOrder(restaurant, chance)
        break
      case 'offline':
      case 'online':
        devices[event.device].setOnline(event.what === 'online')
        break
      case 'end':
        devices[event.device].end()
        break
      case 'morning':
        await releaseScheduledOrders(pool, now() / 1000)
        break
      case 'quiet': {
        await quiet(devices)
        const faults = await findFaults(restaurant, notYet)
        if (faults.length) return { faults, events: index + 1 }
      }
    }
  }
  return { faults: [], events: history.length }
}

class Staff {
  /** What stands open on the tills' screens. */
  private readonly forms = new Map<Till, Doing>()

  /** Goes on with the form that is open there, else begins a step. */
  async comeTo(device: Device, begin: (device: Device) => ReturnType<Step>): Promise<void> {
    const till = device.till ?? (await device.start())
    const form = this.forms.get(till) ?? begin(device)
    this.forms.delete(till)
    if (form && 'next' in form) {
      const { done } = await form.next()
      if (!done) this.forms.set(till, form)
    } else await form
    await till.rest()
  }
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
async function quiet(devices: readonly Device[]): Promise<void> {
  for (const device of devices) {
    if (!device.till) await device.start()
    device.setOnline(true)
  }
  const patience = performance.now() + 20_000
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
  for (const { till } of devices) await till!.rest()
}

const pause = () => new Promise((resolve) => setTimeout(resolve, 1))
