import { join } from 'node:path'
import pg from 'pg'
import { LocalServer } from './postgres/cluster'
import { findPrograms } from './postgres/programs'
import { tellTrouble } from './trouble'

export interface PostgresOptions {
  dataDir: string
  port: number
  /** A server of one's own; without it the one that npm brought along is started in the data folder. */
  databaseUrl?: string
}

export interface Postgres {
  pool: pg.Pool
  /** Tells a data folder from every copy of it, and stays the same when the folder is moved. */
  place: string
  close(): Promise<void>
}

export async function openPostgres({ dataDir, port, databaseUrl }: PostgresOptions): Promise<Postgres> {
  if (databaseUrl) return connect(databaseUrl)

  const server = new LocalServer(join(dataDir, 'postgres'), await findPrograms())
  await server.prepare()
  const url = (await server.findRunning()) ?? (await server.start(port))
  const { pool, close } = connect(url)
  const stopWatching = keepRunning(server, pool, Number(new URL(url).port))
  return {
    pool,
    place: server.place,
    async close() {
      await stopWatching()
      await close()
      await server.stop().catch((error: Error) => console.warn(`PostgreSQL was gone already: ${error.message}`))
    },
  }
}

/** Another way into the server that a running back end has started in this data folder. */
export async function joinPostgres(dataDir: string): Promise<Postgres> {
  const url = await new LocalServer(join(dataDir, 'postgres'), await findPrograms()).findRunning()
  if (!url) throw new Error(`No PostgreSQL is running in ${dataDir}`)
  return connect(url)
}

function connect(connectionString: string): Postgres {
  const pool = new pg.Pool({
    connectionString,
    max: 20,
    pipeline: true,
    // A back end whose machine dies in the middle of a write would hold up its restaurant's devices for hours.
    idle_in_transaction_session_timeout: 30_000,
  })
  pool.on('error', (error) => tellTrouble('An idle database connection broke:', error.message))
  // One that breaks while it is lent out fails its questions, and would end the process besides.
  pool.on('connect', (client) => client.on('error', () => {}))
  return { pool, place: '', close: () => pool.end() }
}

/** Whether a question failed because the database is gone for now, not because of what was asked. */
export function isDatabaseAway(cause: unknown): boolean {
  const { code = '', message = '' } = (cause ?? {}) as NodeJS.ErrnoException
  return (
    /^(08|57P|53300|ECONN|EPIPE|ETIMEDOUT)/.test(code) ||
    /Connection terminated|not queryable|after calling end/.test(message)
  )
}

/** A server that dies under a running back end comes back at the same address. */
function keepRunning(server: LocalServer, pool: pg.Pool, port: number): () => Promise<void> {
  let check = Promise.resolve()
  const timer = setInterval(() => {
    check = check
      .then(async () => {
        const isAnswering = await pool.query('select').then(
          () => true,
          () => false,
        )
        if (!isAnswering && !(await server.findRunning())) await server.start(port)
      })
      .catch((error: Error) => tellTrouble('PostgreSQL has ended:', error.message))
  }, 2000)
  return () => {
    clearInterval(timer)
    return check
  }
}
