/*
 * Checks that dockets which aren't on paper survive a restart of the app, using the real
 * bookkeeping with a faked storage, printer and notices. A restart is played by loading the module
 * afresh while the kept map lives on. The tests steer through the outcomes map and read the open
 * messages from the notices map.
 */
import { expect, test, vi } from 'vitest'
import type { SlipOutcome } from '../common/hostCalls'
import type { PrintJob } from './driver'
import type { Notice } from './notices'

/**
 * Hoisted, because the mock factories below run before ordinary constants of the module would
 * exist.
 */
const { kept, notices, outcomes } = vi.hoisted(() => ({
  kept: new Map<string, string>(),
  notices: new Map<string, Notice>(),
  outcomes: new Map<string, SlipOutcome>(),
}))
/**
 * An id without an outcome gets a promise that never settles, like a docket that is still waiting.
 */
const outcomeOf = async (id: string) => outcomes.get(id) ?? new Promise<SlipOutcome>(() => {})

vi.mock('../platform/storage', () => ({ storage: { get: kept.get.bind(kept), set: kept.set.bind(kept) } }))
vi.mock('../platform/printer', () => ({ outcomeOf }))
vi.mock('./driver', () => ({ POSPrinterCommand: (jobs: PrintJob[]) => jobs.map(({ id }) => outcomeOf(id)) }))
vi.mock('../platform/timers')
vi.mock('./notices', () => ({
  showNotice(notice: Notice) {
    // Messages are filed by the order in their title, so every order in these tests needs its #
    // sign.
    const order = /#\w+/.exec(notice.title)![0]
    notices.set(order, notice)
    return () => notices.delete(order)
  },
}))

const settled = () => new Promise((resolve) => setImmediate(resolve))

async function startApp() {
  // Writes of the previous run must reach the kept map before its module is dropped.
  await settled()
  vi.resetModules()
  notices.clear()
  const app = await import('./owedDockets')
  await app.resumeOwedDockets()
  await settled()
  return app
}

test('waiting dockets and messages about lost ones outlive restarts until they are dealt with', async () => {
  const { seeThrough } = await startApp()
  for (const order of ['#printed', '#replaced', '#lost', '#unwanted']) {
    void seeThrough({ order, counter: 'Grill', jobs: [{ id: order } as PrintJob] }, [outcomeOf(order)])
  }
  await startApp()
  expect([...notices.keys()]).toEqual([])

  outcomes.set('#printed', { printed: true }).set('#replaced', { printed: false, trouble: 'replaced' })
  for (const id of ['#lost', '#unwanted']) outcomes.set(id, { printed: false, trouble: 'paper' })
  await startApp()
  expect([...notices.keys()]).toEqual(['#lost', '#unwanted'])

  notices.get('#unwanted')!.strikeOff()
  // With no outcomes left, #lost can come back solely through the cause that was stored with it.
  outcomes.clear()
  await startApp()
  expect([...notices.keys()]).toEqual(['#lost'])

  outcomes.set('#lost', { printed: true })
  notices.get('#lost')!.printAgain()
  await startApp()
  expect([...notices.keys()]).toEqual([])
})

test('a message goes by itself once the docket turns out to be on paper', async () => {
  // setImmediate stays real, as startApp waits on it.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  outcomes.set('#late', { printed: false, trouble: 'host' })
  const { seeThrough } = await startApp()
  await seeThrough({ order: '#late', counter: 'Grill', jobs: [{ id: '#late' } as PrintJob] }, [outcomeOf('#late')])
  expect([...notices.keys()]).toEqual(['#late'])

  outcomes.set('#late', { printed: true })
  await vi.advanceTimersByTimeAsync(10_000)
  expect([...notices.keys()]).toEqual([])
  expect(kept.get('owedDockets')).toBe('[]')
  vi.useRealTimers()
})
