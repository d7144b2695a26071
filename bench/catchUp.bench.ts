import { setTimeout as pause } from 'node:timers/promises'
import { backendOf } from '../e2e/paper'
import { atDesk, fillDay } from './atDesk'

export const name = 'Catching up with 6,000 orders while the order desk is shown'

interface TraceEvent {
  name: string
  pid: number
  tid: number
  /** Microseconds for which its thread worked: what else the machine does meanwhile doesn't count. */
  tdur?: number
  args: { name?: string }
}

export default (report: (line: string) => void) => atDesk(0, async ({ page, pool, address }) => {
  const browser = page.context().browser()!
  const server = (action: string) => fetch(`${backendOf(address)}/trials/${action}`, { method: 'POST' })
  await server('go-away')
  await fillDay(pool, 6000)
  await browser.startTracing(page, { categories: ['toplevel'] })
  await server('come-back')
  await page.getByRole('tab', { name: /Running.*(99\+|\d{3})/ }).waitFor({ timeout: 120_000 })
  await pause(5000)

  const events: TraceEvent[] = JSON.parse(String(await browser.stopTracing())).traceEvents
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid}/${tid}`
  const windows = new Set(events.filter(({ args }) => args?.name === 'CrRendererMain').map(threadOf))
  const tasks = events.filter((event) => event.name.endsWith('RunTask') && windows.has(threadOf(event)))
  const longest = tasks.map(({ tdur = 0 }) => Math.round(tdur / 1000)).sort((a, b) => b - a).slice(0, 3)
  report(`the window's longest tasks: ${longest.join(', ')} ms (under 50)`)
})
