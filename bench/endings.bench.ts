/*
 * Plays shifts on three devices whose pages keep ending, while printers fail and the host is
 * killed, and then checks that nothing was lost or done twice. In each round all waiters serve a
 * table at the same time as the trouble runs, and one of them changes the shift once everybody is
 * done. Afterwards the orders are compared with the paper, the notices on the devices, the
 * database records and the cash drawer. Any difference sets a failing exit code, but the report
 * still runs to its end.
 */
import { setTimeout as pause } from 'node:timers/promises'
import { printerNames } from '../backend/sample/house'
import { Chance } from '../backend/sample/random'
import { readAsServer } from '../backend/sync'
import { setFault } from '../e2e/paper'
import { phone, tablet } from '../e2e/staff'
import { sum } from '../src/billing/amounts'
import { order_detail } from '../src/database/schema'
import { house, inRestaurant, type Restaurant } from './atDesk'
import { countDockets, countRecords, drawerIsOff, type Count } from './endings/audit'
import { Device } from './endings/Device'
import { followPaper } from './endings/paper'
import { Waiter } from './endings/Waiter'
import { until } from './hours/until'

const kinds = [tablet, tablet, phone]
/** In each of them every device serves one table, and then the shift changes. */
const rounds = Math.ceil(Number(process.env.ORDERS ?? 21) / kinds.length)
/** Decides how each page ends, and how long after the press. */
const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 1e6))

/**
 * The number is rounded up to full rounds: ORDERS=20 gives 7 rounds and so 21 orders.
 */
export const name = `${rounds * kinds.length} orders on two tablets and a phone, whose pages end whenever staff press something`

export default (report: (line: string) => void) =>
  inRestaurant(async (restaurant) => {
    const { browser, pool, address } = restaurant
    report(`SEED=${seed} plays it again`)
    // Starts before any device does, so that the slips of the first orders are seen too.
    const readSlips = followPaper(address)
    const ordersNow = () => readAsServer(pool, house.id, order_detail)
    // Read before the waiters begin. It tells the orders that were there already from those they
    // take.
    const earlier = new Set((await ordersNow()).map(({ _id }) => _id))
    const waiters = await Promise.all(
      kinds.map(async (kind, place) => {
        // Each device draws from a seed of its own, and the trouble from seed - 1, so one's draws
        // don't shift another's. The tables don't overlap either: 1 and 2, 3 and 4, 5 and 6.
        const device = new Device(await browser.newContext(kind), address, new Chance(seed + place))
        await device.start()
        return new Waiter(device, restaurant, [`${2 * place + 1}`, `${2 * place + 2}`], earlier)
      }),
    )
    const devices = waiters.map(({ device }) => device)

    const chance = new Chance(seed - 1)
    for (let round = 0; round < rounds; round++) {
      await Promise.all([haveTrouble(restaurant, chance, round), ...waiters.map((waiter) => waiter.serve(round))])
      // Waits for all to have served, since it counts and closes the drawer they pay into. The
      // devices take turns.
      await waiters[round % waiters.length].changeShift()
      const endings = (['crash', 'close', 'reload'] as const).map((way) =>
        sum(devices, (device) => device.endings[way]),
      )
      report(`round ${round + 1}: so far ${endings[0]} crashes, ${endings[1]} closed pages, ${endings[2]} reloads`)
    }

    const served = new Set(waiters.flatMap(({ taken, answered }) => [...taken, ...answered]).map(({ _id }) => _id))
    const countPaper = async () => {
      for (const device of devices) await device.readNotices()
      const orders = (await ordersNow()).filter(({ _id }) => served.has(_id))
      const notices = devices.flatMap((device) => device.notices)
      return countDockets(orders, readSlips(), notices)
    }
    // Running out of time is no error here: the count below then lists what is still missing.
    await until('the last dockets', async () => (await countPaper()).missing.length === 0).catch(() => {})

    const dockets = await countPaper()
    const taken = waiters.flatMap((waiter) => waiter.taken)
    const counts: Record<string, Count> = { dockets, ...(await countRecords(pool, taken, earlier)) }
    for (const [title, { due, missing, doubled }] of Object.entries(counts)) {
      const told = title === 'dockets' ? `${dockets.toldOf} told of as not printed, ` : ''
      report(`${title}: ${due} due, ${told}${missing.length} missing, ${doubled.length} doubled`)
      for (const one of missing) report(`  MISSING ${one}`)
      for (const one of doubled) report(`  DOUBLED ${one}`)
      if (missing.length + doubled.length > 0) process.exitCode = 1
    }
    const difference = await drawerIsOff(pool)
    report(`the drawer differs from its journal by RM ${difference}`)
    if (difference !== 0) process.exitCode = 1
    for (const stumble of devices.flatMap(({ stumbles }) => stumbles)) report(`staff stumbled: ${stumble}`)
  })

/** A printer is off or out of paper for a while, and every other time the host ends while dockets wait for it. */
async function haveTrouble({ address, killHost }: Restaurant, chance: Chance, round: number): Promise<void> {
  const printer = chance.pick(printerNames.slice(1))
  await pause(chance.below(20_000))
  await setFault(address, printer, chance.pick(['off', 'paper']))
  await pause(20_000 + chance.below(20_000))
  // Rounds 0, 2, 4 and so on, 20 to 40 seconds into the fault. The fault is lifted last, so no
  // round starts with one left over.
  if (round % 2 === 0) killHost()
  await pause(chance.below(20_000))
  await setFault(address, printer, 'none')
}
