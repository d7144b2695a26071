/*
 * Measures how long the window's thread is held up while the order desk catches up with 6,000
 * orders: when all are new, when all have changed and when all come again after a reset. Each time
 * the server is sent away or reset through its trial actions, and a browser trace is recorded
 * while the page works. The trace is then searched for the longest tasks of the page's main
 * thread, with the browser's own heap shrinking reported apart.
 */
import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { writeAsServer } from '../backend/sync'
import { backendOf } from '../e2e/paper'
import { OrderStatus } from '../src/common/orderStatus'
import { order_billing, order_detail } from '../src/database/schema'
import { atDesk, fillDay, house } from './atDesk'

export const name = 'Catching up with 6,000 orders while the order desk is shown'

export default (report: (line: string) => void) =>
  atDesk(0, async ({ page, pool, address }) => {
    const server = (action: string) => fetch(`${backendOf(address)}/trials/${action}`, { method: 'POST' })
    // fillDay leaves one order in twenty cooking, so 6,000 orders give 300 running ones. The tab
    // matches once the new orders are in, and no longer does once all are served.
    const manyRunning = page.getByRole('tab', { name: /Running.*(99\+|\d{3})/ })
    const measure = async (what: string, work: () => Promise<unknown>) => {
      const { working, tidying } = await longestTasks(page, work)
      report(`${what}: the window's longest tasks take ${working.join(', ')} ms (under 50)`)
      if (tidying.length) report(`... idle again, the browser hands memory back in ${tidying.join(', ')} ms`)
    }

    await server('go-away')
    // Written while the server is away, so that the page meets all of them at once.
    await fillDay(pool, 6000)
    await measure('all of them new', async () => {
      await server('come-back')
      await manyRunning.waitFor({ timeout: 120_000 })
    })

    await server('go-away')
    await writeAsServer(pool, house.id, (edit) => {
      for (const order of edit.objects(order_detail))
        Object.assign(order, { order_status: OrderStatus.Served, pax: 20 })
      for (const bill of edit.objects(order_billing)) bill.lock_id = 'changed'
    })
    await measure('all of them changed', async () => {
      await server('come-back')
      await manyRunning.waitFor({ state: 'detached', timeout: 120_000 })
    })

    await measure('all of them again after a reset', async () => {
      await server('reset')
      // The tab gives no sign of when a reset is through, so a fixed time is traced instead.
      await pause(20_000)
    })
  })

interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  dur: number
  /** Microseconds for which its thread worked: what else the machine does meanwhile doesn't count. */
  tdur?: number
  args: { name?: string }
}

/**
 * In milliseconds, during the work and while the disk follows it. Told apart is the collection with which the browser
 * shrinks a page's heap once that has been quiet for some seconds: no page has a say in it.
 */
async function longestTasks(page: Page, work: () => Promise<unknown>) {
  const browser = page.context().browser()!
  await browser.startTracing(page, { categories: ['toplevel', 'v8'] })
  await work()
  await pause(5000)
  const events: TraceEvent[] = JSON.parse(String(await browser.stopTracing())).traceEvents
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid}/${tid}`
  // Threads are named by events of their own in the trace; a thread id is only unique together
  // with its process id.
  const windows = new Set(events.filter(({ args }) => args?.name === 'CrRendererMain').map(threadOf))
  const tasks = events.filter((event) => event.name.endsWith('RunTask') && windows.has(threadOf(event)))
  const shrinkings = events.filter(({ name }) => name === 'V8.GCFinalizeMCReduceMemory')
  // A task counts as tidying when such a collection begins on its thread between its start and its
  // end.
  const isTidying = (task: TraceEvent) =>
    shrinkings.some((each) => threadOf(each) === threadOf(task) && each.ts >= task.ts && each.ts < task.ts + task.dur)
  return { working: longest(tasks.filter((task) => !isTidying(task))), tidying: longest(tasks.filter(isTidying)) }
}

/**
 * The three longest, in whole milliseconds: a tdur of 12,345 becomes 12. A task without a tdur
 * counts as 0.
 */
const longest = (tasks: TraceEvent[]) =>
  tasks
    .map(({ tdur = 0 }) => Math.round(tdur / 1000))
    .sort((a, b) => b - a)
    .slice(0, 3)
