/*
 * Builds the server step by step and opens its HTTP port last, so no device meets tables, sample
 * data or sync that are half ready. Whatever has to be closed again is kept in one list, which
 * serves both the normal end and a start that fails midway. A request then passes a row of
 * handlers, and the first that answers it ends the walk; the router comes last. Started as a
 * program, the code takes its options from the environment; imported, it only offers
 * `startBackend`.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { Pool } from 'pg'
import { isEntry, runService } from '../host/service'
import { readSettings } from '../host/settings'
import { applySettings } from '../src/common/config'
import { accountTables } from './accounts'
import { hinder } from './conditions'
import { expectOwnKeys, keyTable } from './keys'
import { guestCallTables, routes as office, sendOfficePage } from './office'
import { sendGuestPage } from './pages/guests'
import { Trials } from './pages/trials'
import { chargeTables, routes as payments, sendQrisPage } from './payments'
import { openPostgres } from './postgres'
import { startVirtualPrinters, type VirtualPrinters } from './printers'
import { ifPutBack, onceInRun, placeTable } from './putBack'
import { createRouter } from './router'
import { describeLogins, houses, openSampleRestaurants } from './sample'
import { printerNames } from './sample/house'
import { sendPicture } from './sample/pictures'
import { printerTable } from './sample/printers'
import { renewTill } from './sample/till'
import { campaignTables, routes as campaigns } from './services/campaigns'
import { mailTables, routes as invoiceMails } from './services/invoiceMails'
import { routes as logins } from './services/login'
import { routes as orderDeletion } from './services/orderDeletion'
import { orderNumberIndex, routes as orderNumbers } from './services/orderNumbers'
import { routes as platformOrders } from './services/platformOrders'
import { presetIndex, routes as presets } from './services/presets'
import { forgetOldPrintsDaily, markOpenPrints, printEventTables, routes as printEvents } from './services/printEvents'
import { routes as receipts } from './services/receipts'
import { routes as refunds } from './services/refunds'
import { routes as reports } from './services/reports'
import { backupTables, routes as restaurants } from './services/restaurant'
import { watchScheduledOrders } from './services/scheduledOrders'
import { routes as versions } from './services/versions'
import { attachSync, noteMadeUp } from './sync'
import { syncTokenTables } from './syncTokens'
import { tellTrouble } from './trouble'
import { isLocalWindow } from './visitors'

export interface BackendOptions {
  /**
   * The next number is taken as well: with 8301 for HTTP, PostgreSQL is given 8302.
   */
  port: number
  dataDir: string
  /** A PostgreSQL server of one's own. */
  databaseUrl?: string
  /** Port of the first virtual printer. */
  printerPort?: number
}

export const routes = [
  ...campaigns,
  ...invoiceMails,
  ...logins,
  ...office,
  ...orderDeletion,
  ...orderNumbers,
  ...payments,
  ...platformOrders,
  ...presets,
  ...printEvents,
  ...receipts,
  ...refunds,
  ...reports,
  ...restaurants,
  ...versions,
]
/**
 * These run at every start, so each statement must bear being repeated. The table of keys has to
 * exist before `expectOwnKeys` reads it.
 */
const tables = [
  keyTable,
  placeTable,
  accountTables,
  syncTokenTables,
  printEventTables,
  backupTables,
  mailTables,
  guestCallTables,
  chargeTables,
  campaignTables,
  printerTable,
]

/** The restaurant's server in small: services, device sync, sample restaurants and virtual printers. */
export async function startBackend(options: BackendOptions) {
  const { port, dataDir, databaseUrl, printerPort = 9101 } = options
  const opened: { close(): unknown }[] = []
  // New parts go to the front, so closing runs backwards: HTTP first, the database that the others
  // use last.
  const keep = <T extends { close(): unknown }>(part: T) => (opened.unshift(part), part)
  const close = async () => {
    // `splice` empties the list, so a second call finds nothing left to close.
    for (const part of opened.splice(0)) await part.close()
  }
  try {
    // Has to come first: `expectOwnKeys` reads its keys from the settings applied here.
    applySettings(readSettings({ dataDir, backendPort: port }))
    const { pool, place } = keep(await openPostgres({ dataDir, port: port + 1, databaseUrl }))
    for (const table of tables) await pool.query(table)
    await expectOwnKeys(pool)
    const printers = keep(await startVirtualPrinters(printerNames, printerPort))
    const server = createServer()
    // One function for `attachSync` and `ifPutBack`, so that both share the state of `onceInRun`.
    const makeUp = onceInRun(async () => {
      await markOpenPrints(pool)
      for (const { id } of houses) await renewTill(pool, id)
      await noteMadeUp(pool)
    })
    const sync = keep(await attachSync(server, pool, makeUp))
    await pool.query(orderNumberIndex)
    await pool.query(presetIndex)
    await ifPutBack(pool, place, makeUp)
    await openSampleRestaurants(pool, printerPort)
    keep(watchScheduledOrders(pool))
    keep(await forgetOldPrintsDaily(pool))

    server.on('request', serve(pool, new Trials(sync, pool), printers))
    // A port that is taken raises `error` and not an exception. It is turned into one here, so
    // that the parts already opened are closed below.
    await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve))
    // `close` alone would wait for connections that are kept alive or still streaming, so they are
    // cut.
    keep({ close: () => (server.close(), server.closeAllConnections()) })
    // Not "localhost": the browser would send the device's cookie along, since ports share cookies.
    const greeting = `Log in with
${describeLogins()}
  Printed slips: http://127.0.0.1:${port}/printers
  Guests, their payments and server troubles to try: http://127.0.0.1:${port}/trials`
    return { pool, greeting, close }
  } catch (cause) {
    // Without this a failed start would leave the database and the printers running. The first
    // cause is passed on afterwards.
    await close()
    throw cause
  }
}

/** Pages for this machine's own windows first, then pictures, then the services. */
function serve(pool: Pool, trials: Trials, printers: VirtualPrinters) {
  // The order matters. `trials` is asked before `isAway` is looked at, so a local window can still
  // reach the page while the server plays dead; everyone else then gets a broken connection.
  // `hinder` stands directly before the router, so the troubles it plays touch the services and
  // not the pages.
  const answer = createRouter(routes, pool)
  const route = async (request: IncomingMessage, response: ServerResponse) => {
    const isLocal = isLocalWindow(request)
    if (isLocal && ((await trials.handle(request, response)) || (await printers.handle(request, response)))) return
    if (trials.isAway) return void request.socket.destroy()
    // Devices ask here whether the server can be reached.
    if (request.url === '/') return void response.writeHead(204).end()
    if (await sendQrisPage(pool, request, response)) return
    if (sendPicture(request, response) || sendGuestPage(request, response)) return
    if (await sendOfficePage(request, response)) return
    if (!(await hinder(request, response))) await answer(request, response)
  }
  return (request: IncomingMessage, response: ServerResponse) => {
    // Nobody awaits the route, so its failures end here. The query is cut from the message, as it
    // may carry tokens.
    route(request, response).catch((cause) => {
      // A request that the end of the server cuts short is no failure.
      if (!pool.ending) tellTrouble(`${request.method} ${request.url?.split('?')[0]} failed:`, cause)
      // Part of the answer may already be out, so no error reply can be relied on; breaking the
      // connection keeps the client from waiting.
      response.destroy()
    })
  }
}

// Keeps an import, such as that of the tests, from starting a server.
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
