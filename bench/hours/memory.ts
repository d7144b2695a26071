import type { Page } from 'playwright-core'

export interface Memory {
  /** Kilobytes. */
  heap: number
  nodes: number
  listeners: number
}

/** What a page holds on to, the back office in it included. */
export async function weigh(page: Page): Promise<Memory> {
  const session = await page.context().newCDPSession(page)
  // What the first collection frees lets go of its elements only in the next.
  for (let round = 0; round < 3; round++) await session.send('HeapProfiler.collectGarbage')
  const { usedSize } = await session.send('Runtime.getHeapUsage')
  const { nodes, jsEventListeners } = await session.send('Memory.getDOMCounters')
  await session.detach()
  return { heap: Math.round(usedSize / 1024), nodes, listeners: jsEventListeners }
}

/**
 * `course` is a page at the opening and after each hour; `afresh` is a new one with all of the evening's orders, which
 * tells what they weigh. Late in the evening the heap may grow by an hour's orders an hour, and no more.
 */
export function hasLevelledOff(course: Memory[], afresh: Memory, ordersPerHour: number): boolean {
  const [opening, ...hours] = course
  const heapOfOrders = (afresh.heap - opening.heap) / hours.length
  // The lesser of two hours, because the screen that was closed last may not have been let go of yet.
  const least = (some: Memory[], measure: keyof Memory) => Math.min(...some.map((weight) => weight[measure]))
  const hourly = (measure: keyof Memory) =>
    (least(hours.slice(-2), measure) - least(hours.slice(-4, -2), measure)) / 2
  // The browser keeps a text node of each search, for its last thousand steps of undo. A leak would keep whole screens.
  return hourly('heap') <= heapOfOrders && hourly('nodes') <= ordersPerHour && hourly('listeners') <= ordersPerHour / 2
}
