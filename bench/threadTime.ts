import type { Page } from 'playwright-core'

/** Milliseconds of its own thread that the window works for, whatever else the machine does. */
export async function threadTime<T>(page: Page, work: () => Promise<T>): Promise<{ thread: number; result: T }> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const read = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find((metric) => metric.name === 'TaskDuration')!.value * 1000
  }
  const before = await read()
  const result = await work()
  const thread = (await read()) - before
  await session.detach()
  return { thread, result }
}
