import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as delay } from 'node:timers/promises'
import { turnedDown } from './payments'
import { refused } from './router'

const manners = ['well', 'refusal', 'error', 'late', 'never'] as const

/** What the page of trials can set, and to what. The first of each holds after a start. */
export const choices = {
  import: manners,
  campaigns: manners,
  interest: manners,
  version: manners,
  payments: manners,
  release: ['this', 'newer'],
  banner: ['none', 'running'],
} as const

type Conditions = { -readonly [Name in keyof typeof choices]: (typeof choices)[Name][number] }

export const conditions = Object.fromEntries(
  Object.entries(choices).map(([name, [usual]]) => [name, usual]),
) as Conditions

/** Takes a choice as "import=late". */
export function setCondition(choice: string): void {
  const [name, value] = choice.split('=')
  const [, values] = Object.entries<readonly string[]>(choices).find(([known]) => known === name) ?? []
  if (values?.includes(value)) Object.assign(conditions, { [name]: value })
}

const services = [
  ['import', '/api/offline-platforms/'],
  ['campaigns', '/api/campaigns/'],
  ['interest', '/api/campaign-interest'],
  ['version', '/api/repo-version/'],
  ['payments', '/payments/api/'],
  ['payments', '/api/discount-coupons/vouchers'],
] as const

const lateBy = 10_000

/** Treats a request in the manner that is set for its service. True when nothing more is to be answered. */
export async function hinder({ url = '' }: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const [service] = services.find(([, path]) => url.startsWith(path)) ?? []
  const manner = service ? conditions[service] : 'well'
  if (manner === 'late') await delay(lateBy, null, { ref: false })
  if (manner === 'well' || manner === 'late') return false
  if (manner !== 'never') {
    const refuse = service === 'payments' ? turnedDown : refused
    response.writeHead(manner === 'error' ? 500 : 200, { 'content-type': 'application/json' })
    response.end(JSON.stringify(refuse('The server says no, to try it out')))
  }
  return true
}
