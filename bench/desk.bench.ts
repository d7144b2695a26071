/*
 * Measures how the order desk's window copes with 2,000 orders: the work for a changed field, the
 * time from a tap to its paint, the longest frame when an order comes in, and the frame rate while
 * scrolling. Changes are written on the server and reach the page by sync, while taps and
 * scrolling go through the browser. The first measurement is a ratio to a bare database write,
 * taken at full speed; the others run with the processor slowed. Scrolling comes last, as it
 * leaves another tab open.
 */
import { setTimeout as pause } from 'node:timers/promises'
import type { Pool } from 'pg'
import type { Locator, Page } from 'playwright-core'
import { takeGuestOrder } from '../backend/sample/guestOrder'
import { readAsServer, writeAsServer } from '../backend/sync'
import { order_detail } from '../src/database/schema'
import { atDesk, house } from './atDesk'
import { median } from './median'
import { slowedDown } from './tapTime'
import { threadTime } from './threadTime'

export const name = 'The order desk with 2,000 orders and bills'

export default (report: (line: string) => void) =>
  atDesk(2000, async ({ page, pool }) => {
    await rows(page).first().waitFor()
    // The first row can show while the page is still loading the rest, and that work would count
    // in the first measurement.
    await pause(5000)

    // An order with status 4 has no row among the running ones, while one with status 5 does. The
    // pair separates the cost of the data from that of drawing.
    const [past] = await readAsServer(pool, house.id, order_detail, { order_status: 4 })
    const [inSight] = await readAsServer(pool, house.id, order_detail, { order_status: 5 })
    const field = await changedField(page, pool, past._id)
    report(`a changed field, from the socket to the list: ${field} times the window's work for a bare put (at most 6)`)
    report(`... with its row drawn anew: ${await changedField(page, pool, inSight._id)} times`)

    report('with the processor slowed four times:')
    await slowedDown(page, async () => {
      report(`  a tap on a row to its painted details: ${await tapToPaint(page, rows(page))} ms (at most 120)`)
      report(
        `  ... on the open tab, which changes nothing: ${await tapToPaint(page, page.getByRole('tab').first())} ms`,
      )
      report(`  longest frame when a new order comes in: ${await newOrder(page, pool)} ms (at most 50)`)
      report(`  scrolling through the past orders: ${await scrolling(page)}`)
    })
  })

const rows = (page: Page) => page.locator('[aria-label=Running] button')

/**
 * How many times as long the window works as for a bare put at the same pace, with all that it does anyway. The two take
 * turns: what slows the machine for a while slows both.
 */
async function changedField(page: Page, pool: Pool, id: string): Promise<string> {
  const rounds = 20
  const change = async () => {
    const begun = performance.now()
    for (let round = 0; round < rounds; round++) {
      // Each write has to change the value. The number runs from 20 to 39 and starts at 20 again
      // in the next call, so two writes in a row never set the same one.
      await writeAsServer(pool, house.id, (edit) => void (edit.objectForPrimaryKey(order_detail, id)!.pax = round + 20))
      await pause(30)
    }
    // Milliseconds per round, pause included, which putBare then takes as its pace: 20 rounds in
    // 800 ms make 40.
    return (performance.now() - begun) / rounds
  }
  // A run that isn't counted, so that first-time costs stay out of the ratios.
  await change()
  const ratios: number[] = []
  for (let turn = 0; turn < 15; turn++) {
    const busy = await threadTime(page, change)
    const bare = await threadTime(page, () => page.evaluate(putBare, [rounds, busy.result]))
    ratios.push(busy.thread / bare.thread)
  }
  return median(ratios).toFixed(1)
}

/**
 * Runs inside the page, so it can use only its argument and what the browser offers, nothing from
 * this module. The store is created the first time only. Each put overwrites the same key, which
 * keeps the database at one record however many turns there are.
 */
async function putBare([rounds, pace]: number[]): Promise<void> {
  const opening = indexedDB.open('bare')
  opening.onupgradeneeded = () => void opening.result.createObjectStore('rows')
  await new Promise((resolve) => (opening.onsuccess = resolve))
  for (let round = 0; round < rounds; round++) {
    opening.result.transaction('rows', 'readwrite').objectStore('rows').put('x'.repeat(10_000), 'one')
    await new Promise((resolve) => setTimeout(resolve, pace))
  }
}

async function tapToPaint(page: Page, targets: Locator): Promise<string> {
  // The places are read once, before the first tap, so the targets must not move while they are
  // tapped in turn. With ten rows, tap 1 hits the second row and tap 10 the first; with a single
  // target the index is always 0.
  const boxes = await Promise.all((await targets.all()).slice(0, 10).map((target) => target.boundingBox()))
  const times: number[] = []
  for (let tap = 1; tap <= 24; tap++) {
    const { x, y, width, height } = boxes[tap % boxes.length]!
    const press = () => page.mouse.click(x + width / 2, y + height / 2, { delay: 100 })
    const entries = await timings(page, 'event', 800, press)
    // The observer leaves out events shorter than 16 ms, so a missing entry counts as 16, the most
    // it can have been.
    times.push(entries.find(({ name }) => name === 'pointerup')?.duration ?? 16)
  }
  return median(times).toFixed(0)
}

async function newOrder(page: Page, pool: Pool): Promise<string> {
  const longest: number[] = []
  for (let round = 0; round < 9; round++) {
    const frames = await timings(page, 'long-animation-frame', 1500, () => takeGuestOrder(pool, house, false))
    // Without a long frame the list is empty, and the 0 keeps Math.max from returning -Infinity.
    // If five of the nine rounds have none, the median is 0 and the report says "under 50".
    longest.push(Math.max(0, ...frames.map(({ duration }) => duration)))
  }
  return median(longest) ? median(longest).toFixed(0) : 'under 50'
}

/** What the browser itself times of an action and the while after it: inputs until their paint, frames over 50 ms. */
async function timings(page: Page, type: 'event' | 'long-animation-frame', wait: number, act: () => Promise<unknown>) {
  // The handle keeps the observer and its list alive in the page between the two calls. It has to
  // observe before the action starts, and the wait afterwards lets late entries arrive before it
  // is disconnected.
  const watch = await page.evaluateHandle((type) => {
    const entries: PerformanceEntry[] = []
    const observer = new PerformanceObserver((list) => entries.push(...list.getEntries()))
    observer.observe({ type, durationThreshold: 16 } as PerformanceObserverInit)
    return { entries, observer }
  }, type)
  await act()
  await pause(wait)
  return watch.evaluate(({ entries, observer }) => {
    observer.disconnect()
    return entries.map(({ name, duration }) => ({ name, duration }))
  })
}

/** A finger moves the list off the window's thread: what counts are the frames that reach the screen, none empty. */
async function scrolling(page: Page): Promise<string> {
  await page.getByRole('tab', { name: /Past/ }).click()
  await pause(1000)
  const browser = page.context().browser()!
  const devTools = await page.context().newCDPSession(page)
  const watch = await page.evaluateHandle(() => {
    const list = document.querySelector('[role=list][aria-label=Past]')!
    const seen = { gaps: 0 }
    // Looks ten times a second whether the last card ends above the window's lower edge. The count
    // is therefore of looks, not of separate gaps: one that lasts half a second adds about five.
    setInterval(() => (seen.gaps += Number(list.lastElementChild!.getBoundingClientRect().bottom < innerHeight)), 100)
    return seen
  })
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline.frame'] })
  // 6,000 pixels at 1,500 a second take 4 seconds, all of them inside the trace.
  await devTools.send('Input.synthesizeScrollGesture', { x: 500, y: 600, yDistance: -6000, speed: 1500 })
  const events: { name: string; ts: number }[] = JSON.parse(String(await browser.stopTracing())).traceEvents
  const frames = events
    .filter((event) => event.name === 'DrawFrame')
    .map(({ ts }) => ts / 1e6)
    .sort((a, b) => a - b)
  // The timestamps were microseconds and are seconds by now. They need the sorting above, since
  // first and last give the span: 240 frames over 4 seconds make 60.
  const rate = frames.length / (frames.at(-1)! - frames[0])
  const gaps = await watch.evaluate((seen) => seen.gaps)
  return `${rate.toFixed(0)} frames a second (of 60); the cards fell behind the finger ${gaps} times`
}
