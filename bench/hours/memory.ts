import type { CDPSession, Page } from 'playwright-core'

export interface Memory {
  /** Kilobytes. */
  heap: number
  /** Of the heap, what the app has made. The rest is code, which the browser goes on compiling for hours. */
  data: number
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
  const data = await bytesOfData(session)
  await session.detach()
  return { heap: Math.round(usedSize / 1024), data: Math.round(data / 1024), nodes, listeners: jsEventListeners }
}

/**
 * `course` is a page at the opening and after each hour; `afresh` is a new one with all of the evening's orders, which
 * tells what they weigh. Late in the evening the data may grow by the orders and a quarter of them.
 *
 * Nodes and listeners are compared with the new page, because from hour to hour they follow what the screen shows. The
 * browser keeps a text node of each search, for its undo, and its compiled code often holds on to one closed screen.
 */
export function hasLevelledOff(course: Memory[], afresh: Memory, ordersPerHour: number): boolean {
  const [opening, ...hours] = course
  const dataOfOrders = (afresh.data - opening.data) / hours.length
  const least = (some: Memory[], measure: keyof Memory) => Math.min(...some.map((weight) => weight[measure]))
  const hourlyData = (least(hours.slice(-2), 'data') - least(hours.slice(-4, -2), 'data')) / 2
  const latest = hours.slice(-3)
  return (
    hourlyData <= 1.25 * dataOfOrders &&
    least(latest, 'nodes') <= afresh.nodes + ordersPerHour * hours.length &&
    least(latest, 'listeners') <= 2 * afresh.listeners
  )
}

const kindsOfData = /^(object|array|closure|regexp|number|(concatenated |sliced )?string)$/

async function bytesOfData(session: CDPSession): Promise<number> {
  const chunks: string[] = []
  session.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk))
  await session.send('HeapProfiler.takeHeapSnapshot')
  // A flat list of numbers: so many fields for each thing on the heap, of which the first is its kind.
  const {
    nodes,
    snapshot: {
      meta: {
        node_fields: fields,
        node_types: [kinds],
      },
    },
  } = JSON.parse(chunks.join(''))
  const size = fields.indexOf('self_size')
  let bytes = 0
  for (let at = 0; at < nodes.length; at += fields.length) {
    if (kindsOfData.test(kinds[nodes[at]])) bytes += nodes[at + size]
  }
  return bytes
}
