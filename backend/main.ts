import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { isEntry, runService } from '../host/service'
import { readSettings } from '../host/settings'
import { applySettings } from '../src/common/config'
import { accountTables } from './accounts'
import { Trials } from './pages/trials'
import { sendPicture } from './pictures'
import { openPostgres } from './postgres'
import { startVirtualPrinters } from './printers'
import { createRouter } from './router'
import { describeLogins, openSampleRestaurants } from './sample'
import { printerNames } from './sample/house'
import { routes as logins } from './services/login'
import { orderNumberIndex, routes as orderNumbers } from './services/orderNumbers'
import { routes as presets } from './services/presets'
import { printEventTables, routes as printEvents } from './services/printEvents'
import { backupTables, routes as restaurants } from './services/restaurant'
import { routes as versions } from './services/versions'
import { attachSync } from './sync'
import { syncTokenTables } from './syncTokens'

export interface BackendOptions {
  port: number
  dataDir: string
  /** A PostgreSQL server of one's own. */
  databaseUrl?: string
  postgresPort?: number
  /** Port of the first virtual printer. */
  printerPort?: number
}

const routes = [...logins, ...orderNumbers, ...presets, ...printEvents, ...restaurants, ...versions]
const tables = [accountTables, syncTokenTables, printEventTables, backupTables]

/** The restaurant's server in small: services, device sync, sample restaurants and virtual printers. */
export async function startBackend(options: BackendOptions) {
  const { port, dataDir, databaseUrl, postgresPort = port + 1, printerPort = 9101 } = options
  applySettings(readSettings({ dataDir, backendPort: port }))
  const postgres = await openPostgres({ dataDir, port: postgresPort, databaseUrl })
  const { pool } = postgres
  for (const table of tables) await pool.query(table)

  const printers = await startVirtualPrinters(printerNames, printerPort)
  const answer = createRouter(routes, pool)
  const server = createServer()
  const sync = await attachSync(server, pool)
  await pool.query(orderNumberIndex)
  const trials = new Trials(sync, pool, printerPort)
  const serve = async (request: IncomingMessage, response: ServerResponse) => {
    const isLocal = isLocalWindow(request)
    if (isLocal && ((await trials.handle(request, response)) || (await printers.handle(request, response)))) return
    if (trials.isAway) return void request.socket.destroy()
    if (!sendPicture(request, response)) await answer(request, response)
  }
  server.on('request', (request, response) => {
    serve(request, response).catch((cause) => {
      console.error(`${request.method} ${request.url?.split('?')[0]} failed:`, cause)
      response.destroy()
    })
  })
  await openSampleRestaurants(pool, printerPort)
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve))

  return {
    pool,
    greeting: `Log in with\n${describeLogins()}\n  Printed slips: http://localhost:${port}/printers
  Server trials: http://localhost:${port}/trials`,
    async close() {
      server.close()
      server.closeAllConnections()
      await sync.close()
      await printers.close()
      await postgres.close()
    },
  }
}

// Pages for trying things out have no log-in: they answer only windows of this machine that were opened on them, not
// a page from elsewhere that calls them through the browser.
function isLocalWindow({ headers, socket, method }: IncomingMessage): boolean {
  const isLoopback = ['127.0.0.1', '::1', '::ffff:127.0.0.1'].includes(socket.remoteAddress ?? '')
  const isNamedSo = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(headers.host ?? '')
  const isOwnPage = method === 'GET' || !headers.origin || headers.origin === `http://${headers.host}`
  return isLoopback && isNamedSo && isOwnPage
}

if (isEntry(import.meta.url)) {
  const { BACKEND_PORT = '8301', PRINTER_PORT = '9101', DATA_DIR = 'data', DATABASE_URL } = process.env
  await runService(() =>
    startBackend({
      port: Number(BACKEND_PORT),
      printerPort: Number(PRINTER_PORT),
      dataDir: DATA_DIR,
      databaseUrl: DATABASE_URL,
    }),
  )
}
