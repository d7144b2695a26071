import type { Page } from 'playwright-core'
import { afterAll, expect } from 'vitest'
import { joinPostgres } from '../backend/postgres'
import { readAsServer, writeAsServer, type Editor } from '../backend/sync'
import { ownAddresses } from '../host/address'
import { order_billing, order_detail, type RecordType } from '../src/database/schema'
import { openPhone, openTablet } from './harness'
import { backendOf, readPaper } from './paper'
import { dapurPandan, startWork, type Role } from './staff'
import { startSystem } from './system'

/** Lets tablets and phones in over the restaurant's network. */
export const onTheNetwork = { CORVANA_NETWORK: ownAddresses()[0] ?? '127.0.0.2' }

/**
 * The whole system with untouched sample restaurants, for one test file alone: whatever its tests use up or break,
 * no other file sees it.
 */
export async function openRestaurant(env: NodeJS.ProcessEnv = {}) {
  const system = await startSystem(env)
  const { address } = system
  const postgres = await joinPostgres(system.dataDir)
  afterAll(async () => {
    await postgres.close()
    await system.close()
  })

  const atWork =
    (open: typeof openTablet) =>
    async (role: Role, account = dapurPandan): Promise<Page> => {
      const page = await open(address)
      await startWork(page, account.pins[role], account)
      return page
    }

  async function tryOut(trial: string): Promise<void> {
    const { status } = await fetch(`${backendOf(address)}/trials/${trial}`, { method: 'POST' })
    expect(status, trial).toBe(204)
  }

  /** What guests have been asked to pay by card or code, the latest first. */
  const charges = async (): Promise<{ invoice: string; amount: string }[]> =>
    (await (await fetch(`${backendOf(address)}/trials/state`)).json()).charges

  /** Answers for the bank to the payment that is waiting, and tells the amount that the bank was asked for. */
  async function bank(outcome: 'pay' | 'fail'): Promise<string> {
    await expect.poll(charges).not.toEqual([])
    const [{ invoice, amount }] = await charges()
    await tryOut(`${outcome}/${invoice}`)
    return amount
  }

  /** What the server holds of Dapur Pandan. */
  const records = <T extends RecordType>(type: T, where = {}) =>
    readAsServer(postgres.pool, dapurPandan.id, type, where)

  const taken: Record<string, number> = {}
  const lying = async (printer: string) => (await readPaper(address))[printer].slice(taken[printer] ?? 0)

  /** Waits for the printer's next slip and tears it off, as lines without their padding. */
  async function takeSlip(printer: string): Promise<string[]> {
    await expect.poll(() => lying(printer), { message: `a slip from ${printer}` }).not.toEqual([])
    const [slip] = await lying(printer)
    taken[printer] = (taken[printer] ?? 0) + 1
    return slip
      .split('\n')
      .map((line) => line.trim().replace(/\s+/g, ' '))
      .filter((line) => /[^-]/.test(line))
  }

  return {
    address,
    /** A new device on which somebody has signed in. */
    tabletOf: atWork(openTablet),
    phoneOf: atWork(openPhone),
    /** Presses a button of the page of trials. */
    tryOut,
    charges,
    bank,
    /** The next slip from this printer has these lines, in this order. */
    async prints(printer: string, lines: string[]): Promise<string[]> {
      const slip = await takeSlip(printer)
      expect(
        slip.filter((line) => lines.includes(line)),
        `${printer} printed:\n${slip.join('\n')}\n`,
      ).toEqual(lines)
      return slip
    },
    opensDrawer: async () => expect(await takeSlip('Cashier')).toEqual(['[drawer]']),
    /** What has been printed and that no step has asked for. */
    async paperLeft(): Promise<string[]> {
      const printers = Object.entries(await readPaper(address))
      return printers.flatMap(([printer, slips]) => slips.slice(taken[printer] ?? 0))
    },
    records,
    async billOf(orderNumber: string) {
      const [order] = await records(order_detail, { order_seq: orderNumber })
      return order && (await records(order_billing, { order_id: order.order_id }))[0]
    },
    change: (write: (edit: Editor) => void) => writeAsServer(postgres.pool, dapurPandan.id, write),
  }
}
