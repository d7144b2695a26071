/*
 * Serves the page of trials: its HTML, its state as JSON, and POST requests that each set off one
 * action. The name in the path picks the action from a table, whose functions write through the
 * pool or reach the devices through the sync service. An action is awaited before the answer, so a
 * 204 says that it has finished.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Pool } from 'pg'
import { rd } from '../../src/database/schema'
import { choices, conditions, setCondition } from '../conditions'
import { addGuestCall, type GuestCall } from '../office/news'
import { endCharge } from '../payments/charges'
import { paymentState, setFixedDuitNow } from '../payments/trials'
import { houses } from '../sample'
import { takeGuestOrder } from '../sample/guestOrder'
import { agePrintEvents } from '../services/printEvents'
import { printDockets } from '../services/serverPrints'
import { writeAsServer, type SyncService } from '../sync'

/** What devices must cope with, to be tried out from a page: guests who order and pay, and a server in trouble. */
export class Trials {
  /** The server is gone, as far as devices can tell. */
  isAway = false

  constructor(
    private readonly sync: SyncService,
    private readonly pool: Pool,
  ) {}

  /**
   * The key is the second part of the path and the argument the third: `POST
   * /trials/pay/<invoice>` ends that charge as paid. Entries without a parameter ignore the third
   * part.
   */
  private readonly actions: Record<string, (subject: string) => void | Promise<void>> = {
    pay: (invoice) => endCharge(this.pool, invoice, 'paid'),
    fail: (invoice) => endCharge(this.pool, invoice, 'failed'),
    duitnow: (kind) => setFixedDuitNow(this.pool, kind === 'fixed'),
    order: () => this.takeOrders(false),
    'accepted-order': () => this.takeOrders(true),
    'late-prints': () => agePrintEvents(this.pool),
    call: () => this.callStaff('table_notification'),
    'call-to-pay': () => this.callStaff('cash_collect'),
    set: setCondition,
    'tax-notice': () => this.switchTaxNotice(),
    error: () => this.sync.sendError('A passing error, sent to try it out'),
    reset: () => this.sync.resetClients({ recovers: true }),
    'failed-reset': () => this.sync.resetClients({ recovers: false }),
    'go-away': () => this.setAway(true),
    'come-back': () => this.setAway(false),
  }

  /** Answers requests below `/trials`; false for all others. */
  async handle({ url = '', method }: IncomingMessage, response: ServerResponse): Promise<boolean> {
    // `/trials/set/abc?x=1` gives `trials`, `set` and `abc`: the query is cut off first, and the
    // empty piece before the leading slash is skipped. The subject is not percent-decoded.
    const [, root, action, subject = ''] = url.split('?')[0].split('/')
    if (root !== 'trials') return false
    if (method === 'GET' && !action) {
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
      response.end(await readFile(new URL('./trials.html', import.meta.url)))
    } else if (method === 'GET' && action === 'state') {
      // This is gathered before the head is written, so a failing query leaves the response
      // untouched.
      const state = { isAway: this.isAway, devices: this.sync.connectedDevices(), ...(await paymentState(this.pool)) }
      response.writeHead(200, { 'content-type': 'application/json' })
      response.end(JSON.stringify({ ...state, choices, conditions }))
    } else if (method === 'POST' && Object.hasOwn(this.actions, action)) {
      // The own-key check above keeps inherited names such as `constructor` from being called as
      // actions.
      await this.actions[action](subject)
      response.writeHead(204).end()
    } else {
      response.writeHead(404).end()
    }
    return true
  }

  private async takeOrders(accepts: boolean): Promise<void> {
    for (const house of houses) {
      const order = await takeGuestOrder(this.pool, house, accepts)
      if (accepts) await printDockets(this.pool, order, 1)
    }
  }

  private async callStaff(call: GuestCall): Promise<void> {
    // The call comes from the third table of the first floor, so the sample houses need at least
    // three tables there.
    for (const { id, floors } of houses) await addGuestCall(this.pool, id, call, floors[0].tables[2][0])
  }

  private async switchTaxNotice(): Promise<void> {
    for (const { id } of houses) {
      await writeAsServer(this.pool, id, (edit) => {
        // Each house's flag is flipped from its own present value, so houses that differ go on
        // differing.
        const settings = edit.objects(rd, { id })[0].settings!.global!
        settings.show_info_banner = !settings.show_info_banner
      })
    }
  }

  private setAway(away: boolean): void {
    this.isAway = away
    this.sync.setAway(away)
  }
}
