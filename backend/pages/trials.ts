import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { SyncService } from '../sync'

/** What can go wrong between the restaurant's devices and its server, to be tried out from a page. */
export class Trials {
  /** The server is gone, as far as devices can tell. */
  isAway = false

  constructor(private readonly sync: SyncService) {}

  private readonly actions: Record<string, () => void> = {
    error: () => this.sync.sendError('A passing error, sent to try it out'),
    reset: () => this.sync.resetClients({ recovers: true }),
    'failed-reset': () => this.sync.resetClients({ recovers: false }),
    'go-away': () => this.setAway(true),
    'come-back': () => this.setAway(false),
  }

  /** Answers requests below `/trials`; false for all others. */
  async handle({ url = '', method }: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const [, root, action] = url.split('?')[0].split('/')
    if (root !== 'trials') return false
    if (method === 'GET' && !action) {
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
      response.end(await readFile(new URL('./trials.html', import.meta.url)))
    } else if (method === 'GET' && action === 'state') {
      response.writeHead(200, { 'content-type': 'application/json' })
      response.end(JSON.stringify({ isAway: this.isAway, devices: this.sync.connectedDevices() }))
    } else if (method === 'POST' && Object.hasOwn(this.actions, action)) {
      this.actions[action]()
      response.writeHead(204).end()
    } else {
      response.writeHead(404).end()
    }
    return true
  }

  private setAway(away: boolean): void {
    this.isAway = away
    this.sync.setAway(away)
  }
}
