import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { writeAsServer } from '../backend/sync'
import { backendOf } from '../e2e/paper'
import { OrderStatus } from '../src/common/orderStatus'
import { order_billing, order_detail } from '../src/database/schema'
import { atDesk, fillDay, house } from './atDesk'

export const name = 'Catching up with 6,000 orders while the order desk is shown'

export default (report: (line: string) => void) => atDesk(0, async ({ page, pool, address }) => {
  const server = (action: string) => fetch(`${backendOf(address)}/trials/${action}`, { method: 'POST' })
  const manyRunning = page.getByRole('tab', { name: /Running.*(99\+|\d{3})/ })
  const measure = async (what: string, work: () => Promise<unknown>) =>
    report(`${what}: the window's longest tasks take ${(await longestTasks(page, work)).join(', ')} ms (under 50)`)

  await server('go-away')
  await fillDay(pool, 6000)
  await measure('all of them new', async () => {
    await server('come-back')
    await manyRunning.waitFor({ timeout: 120_000 })
  })

  await server('go-away')
  await writeAsServer(pool, house.id, (edit) => {
    for (const order of edit.objects(order_detail)) Object.assign(order, { order_status: OrderStatus.Served, pax: 20 })
    for (const bill of edit.objects(order_billing)) bill.lock_id = 'changed'
  })
  await measure('all of them changed', async () => {
    await server('come-back')
    await manyRunning.waitFor({ state: 'detached', timeout: 120_000 })
  })

  await measure('all of them again after a reset', async () => {
    await server('reset')
    await pause(20_000)
  })
})

interface TraceEvent {
  name: string
  pid: number
  tid: number
  /** Microseconds for which its thread worked: what else the machine does meanwhile doesn't count. */
  tdur?: number
  args: { name?: string }
}

/** In milliseconds, during the work and while the disk follows it. */
async function longestTasks(page: Page, work: () => Promise<unknown>): Promise<number[]> {
  const browser = page.context().browser()!
  await browser.startTracing(page, { categories: ['toplevel'] })
  await work()
  await pause(5000)
  const events: TraceEvent[] = JSON.parse(String(await browser.stopTracing())).traceEvents
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid}/${tid}`
  const windows = new Set(events.filter(({ args }) => args?.name === 'CrRendererMain').map(threadOf))
  const tasks = events.filter((event) => event.name.endsWith('RunTask') && windows.has(threadOf(event)))
  return tasks.map(({ tdur = 0 }) => Math.round(tdur / 1000)).sort((a, b) => b - a).slice(0, 3)
}
