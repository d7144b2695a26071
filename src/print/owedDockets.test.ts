import { expect, test, vi } from 'vitest'
import type { SlipOutcome } from '../common/hostCalls'
import type { AlertButton } from '../platform/alert'
import type { PrintJob } from './driver'

const { kept, notices, outcomes } = vi.hoisted(() => ({
  kept: new Map<string, string>(),
  notices: new Map<string, AlertButton[]>(),
  outcomes: new Map<string, SlipOutcome>(),
}))
const outcomeOf = async (id: string) => outcomes.get(id) ?? new Promise<SlipOutcome>(() => {})

vi.mock('../platform/storage', () => ({ storage: { get: kept.get.bind(kept), set: kept.set.bind(kept) } }))
vi.mock('../platform/printer', () => ({ outcomeOf }))
vi.mock('./driver', () => ({ POSPrinterCommand: (jobs: PrintJob[]) => jobs.map(({ id }) => outcomeOf(id)) }))
vi.mock('../platform/notice', () => ({
  showNotice: (title: string, _: string, buttons: AlertButton[]) => notices.set(/#\w+/.exec(title)![0], buttons),
}))

const settled = () => new Promise((resolve) => setImmediate(resolve))

async function startApp() {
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

  notices.get('#unwanted')![0].onPress!()
  outcomes.clear()
  await startApp()
  expect([...notices.keys()]).toEqual(['#lost'])

  outcomes.set('#lost', { printed: true })
  notices.get('#lost')![1].onPress!()
  await startApp()
  expect([...notices.keys()]).toEqual([])
})
