import { createServer } from 'node:http'
import type { Pool } from 'pg'
import { routes } from '../backend/main'
import { openPostgres } from '../backend/postgres'
import { createRouter } from '../backend/router'
import { attachSync } from '../backend/sync'

/** While the server asks its database something, or when it has the answer and nobody else has heard of it. */
export const moments = ['acquire', 'release'] as const
type Moment = (typeof moments)[number]

const name = 'server-of-tills'

/**
 * What the tills talk to. It may end in the middle of a write, and is started again at once. Guests, banks and the
 * office have a server of their own, on the same database.
 */
export class Server {
  private running: Promise<{ end(): Promise<void> }>
  private fault: { moment: Moment; strike(): void } | null = null

  constructor(
    private readonly home: Pool,
    private readonly port: number,
  ) {
    this.running = this.start()
  }

  /** As from a crash: whoever has asked it something hears nothing more. */
  dieAt(moment: Moment): void {
    this.fault = { moment, strike: () => void (this.running = this.startAgain(this.running)) }
  }

  /** PostgreSQL ends all connections, and the server goes on. One that is just starting would end, and is spared until it runs. */
  loseDatabaseAt(moment: Moment): void {
    this.fault = { moment, strike: () => void (this.running = this.goOnWithoutDatabase(this.running)) }
  }

  /** Somebody stops it, does something to its data and starts it again. */
  async standStill(meanwhile: () => Promise<void>): Promise<void> {
    await this.recover()
    this.running = this.startAgain(this.running, meanwhile)
    await this.running
  }

  /** Resolves when it runs, with nothing about to happen to it. */
  async recover(): Promise<void> {
    this.fault = null
    await this.running
  }

  async close(): Promise<void> {
    await this.recover()
    await (await this.running).end()
  }

  private async startAgain(running: Server['running'], meanwhile?: () => Promise<void>): Server['running'] {
    await (await running).end()
    await meanwhile?.()
    return this.start()
  }

  private async goOnWithoutDatabase(running: Server['running']): Server['running'] {
    const server = await running
    await this.cutOff()
    return server
  }

  private async start(): Server['running'] {
    const databaseUrl = `${this.home.options.connectionString}?application_name=${name}`
    const { pool, close } = await openPostgres({ dataDir: '', port: 0, databaseUrl })
    const server = createServer(createRouter(routes, pool))
    const sync = await attachSync(server, pool)
    await new Promise<void>((resolve) => server.listen(this.port, '127.0.0.1', resolve))
    // Each break is meant, and no news.
    pool.removeAllListeners('error').on('error', () => {})
    for (const moment of moments) pool.on(moment, () => this.reach(moment))
    return {
      end: async () => {
        sync.setAway(true)
        server.close()
        server.closeAllConnections()
        await Promise.all([sync.close(), close(), this.cutOff()])
      },
    }
  }

  private reach(moment: Moment): void {
    const { fault } = this
    if (fault?.moment !== moment) return
    this.fault = null
    fault.strike()
  }

  private cutOff = () =>
    this.home.query('select pg_terminate_backend(pid) from pg_stat_activity where application_name = $1', [name])
}
