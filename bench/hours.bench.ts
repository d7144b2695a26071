/*
 * Plays an evening of orders on four devices at once, then reports whether their pages have stayed
 * light and quick and agree with the records. The drawer is read before the first order, and the
 * devices are weighed at the opening and after each hour. Two devices opened only afterwards show
 * what the same evening costs a page without a past, in memory and in the time of taps. The last
 * slips are collected before the audit, which needs them.
 */
import { setTimeout as pause } from 'node:timers/promises'
import { sum } from '../src/billing/amounts'
import { inRestaurant, type Restaurant } from './atDesk'
import { audit, inDrawer } from './hours/audit'
import { openDevice, type Device } from './hours/devices'
import { hasLevelledOff, weigh, type Memory } from './hours/memory'
import { Pad } from './hours/Pad'
import { ordersPerSitting, Station } from './hours/Station'
import { compareTaps } from './hours/taps'

/**
 * A device's place in this list also decides which tables its station serves, and the first of
 * each kind is the one whose taps are compared.
 */
const kinds = ['tablet', 'phone', 'tablet', 'phone'] as const
/** After each of them the devices' memory is weighed. */
const hours = 5
/** `ORDERS=100 npm run bench -- hours` plays a quieter evening. */
const sittingsPerHour = Math.ceil(Number(process.env.ORDERS ?? 300) / hours / kinds.length / ordersPerSitting)
const ordersPerHour = sittingsPerHour * kinds.length * ordersPerSitting

export const name = `A Friday through the screens: ${hours * ordersPerHour} orders on two tablets and two phones`

const measures = [
  ['heap', 'heap in kB'],
  ['data', '... without compiled code'],
  ['nodes', 'DOM nodes'],
  ['listeners', 'listeners'],
] as const

type Report = (line: string) => void

export default (report: Report) =>
  inRestaurant(async (restaurant) => {
    const { pool, address } = restaurant
    const open = (some: readonly Device['kind'][]) => Promise.all(some.map((kind) => openDevice(restaurant, kind)))
    const devices = await open(kinds)
    const pad = new Pad(address, await inDrawer(pool))
    const weights = await playEvening(restaurant, devices, pad, report)

    const newcomers = await open(['tablet', 'phone'])
    const afresh = await weighAll(newcomers)
    report('memory at the opening and after each hour:')
    for (const [place, { kind }] of devices.entries()) {
      // The weights are listed by hour and then by device. This picks one device's six, the
      // opening first, as hasLevelledOff expects them.
      const course = weights.map((hour) => hour[place])
      const fresh = afresh[newcomers.findIndex((newcomer) => newcomer.kind === kind)]
      report(`  ${kind}: ${hasLevelledOff(course, fresh, ordersPerHour) ? 'has levelled off' : 'STILL GROWS'}`)
      for (const [measure, title] of measures) {
        report(`    ${title}: ${course.map((weight) => weight[measure]).join(', ')}; afresh ${fresh[measure]}`)
      }
    }

    report('taps after the evening / in a page opened afresh, in ms, the processor slowed four times:')
    await Promise.all(
      newcomers.map(async ({ kind, page }) => {
        const taps = await compareTaps(devices[kinds.indexOf(kind)].page, page)
        // A ratio of the totals, so slow taps weigh more than quick ones: 300 and 30 ms against
        // 250 and 50 ms is 1.10.
        const ratio = sum(taps, ({ used }) => used) / sum(taps, ({ fresh }) => fresh)
        report(`  ${kind}: ${ratio.toFixed(2)} times as long (at most 1.2)`)
        report(`    ${taps.map(({ tap, used, fresh }) => `${tap} ${used.toFixed(0)}/${fresh.toFixed(0)}`).join(', ')}`)
      }),
    )

    const all = [...devices, ...newcomers]
    await pad.tearOffSlips()
    const findings = await audit(
      pool,
      pad,
      all.map(({ page }) => page),
    )
    // A set, so a complaint that several pages share is reported once.
    const complaints = new Set(all.flatMap((device) => device.complaints))
    findings['no page has thrown or logged an error'] = complaints.size === 0
    for (const [claim, isTrue] of Object.entries(findings)) report(`${isTrue ? 'yes' : 'NO'}: ${claim}`)
    for (const complaint of complaints) report(`  ${complaint}`)
    // The audit's claims and the complaints decide the exit code. Memory and taps are only
    // reported.
    if (Object.values(findings).includes(false)) process.exitCode = 1
  })

/** Answers what each device weighed before the first hour and after every one. */
async function playEvening(restaurant: Restaurant, devices: Device[], pad: Pad, report: Report): Promise<Memory[][]> {
  const stations = devices.map(({ page }, place) => new Station(page, restaurant, pad, place))
  const weights = [await weighAll(devices)]
  const begun = performance.now()
  for (let hour = 0; hour < hours; hour++) {
    // Stations work side by side, but the sittings of one follow each other, since they share its
    // page. The next hour waits for the slowest station, so no device is weighed in the middle of
    // a sitting.
    await Promise.all(
      stations.map(async (station) => {
        // The numbers run on through the evening: at 3 sittings an hour, the second hour plays 3,
        // 4 and 5.
        for (let count = 0; count < sittingsPerHour; count++) await station.sitting(hour * sittingsPerHour + count)
      }),
    )
    weights.push(await weighAll(devices))
    report(`${pad.orders.length} orders served after ${((performance.now() - begun) / 1000).toFixed(0)} s`)
  }
  return weights
}

async function weighAll(devices: Device[]): Promise<Memory[]> {
  // The last slips are still on their way.
  await pause(1500)
  return Promise.all(devices.map(({ page }) => weigh(page)))
}
