/*
 * Sets up a sync server on a temporary Postgres database and hands back its pool, the address,
 * token and group for a device's connection, and a close function. The tables have to exist before
 * the account, and the account before its token. The caller must call close, which stops
 * everything and deletes the data.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { accountTables, createAccount } from '../../backend/accounts'
import { openPostgres } from '../../backend/postgres'
import { attachSync } from '../../backend/sync'
import { issueTokens, syncTokenTables } from '../../backend/syncTokens'
import { freePorts } from '../../e2e/system'

const account = { email: 'bench@example', user_id: 'u', restaurant_id: '1201', hq_id: '120', role: 'rest_admin' }

/** Device sync with a database of its own, and a log-in for devices. */
export async function startService() {
  const dataDir = mkdtempSync(join(tmpdir(), 'bench-'))
  const postgres = await openPostgres({ dataDir, port: await freePorts(1) })
  const { pool } = postgres
  await pool.query(accountTables)
  await pool.query(syncTokenTables)
  await createAccount(pool, { ...account, password: 'p', pin: '1234' })
  const server = createServer()
  const sync = await attachSync(server, pool)
  // Port 0 lets the system pick a free port, which address() can tell only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    pool,
    line: {
      url: `ws://127.0.0.1:${(server.address() as AddressInfo).port}/sync`,
      token: (await issueTokens(pool, account)).realm_token,
      group: account.hq_id,
    },
    async close() {
      await sync.close()
      server.close()
      await postgres.close()
      // Last, because Postgres needs its files until it has stopped.
      rmSync(dataDir, { recursive: true, force: true })
    },
  }
}
