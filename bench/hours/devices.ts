import type { Page } from 'playwright-core'
import { phone, startWork, tablet } from '../../e2e/staff'
import { namingHelper, type Restaurant } from '../atDesk'
import { haste } from './haste'

const kinds = { tablet, phone }
type Kind = keyof typeof kinds

export interface Device {
  kind: Kind
  page: Page
  /** Whatever the page has thrown or logged. */
  complaints: string[]
}

/** A new device in compressed time, with somebody signed in. */
export async function openDevice({ browser, address }: Restaurant, kind: Kind): Promise<Device> {
  const page = await browser.newPage(kinds[kind])
  const complaints: string[] = []
  page.on('pageerror', (error) => complaints.push(error.stack ?? error.message))
  await page.addInitScript(namingHelper)
  await page.addInitScript(haste)
  await page.goto(address)
  await startWork(page)
  // Not before: a new device logs its new identity, and devices that log in together ask for the same code.
  page.on('console', (line) => ['warning', 'error'].includes(line.type()) && complaints.push(line.text()))
  return { kind, page, complaints }
}
