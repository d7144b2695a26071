import type { Server } from 'node:http'
import pg, { type Pool } from 'pg'
import { WebSocketServer } from 'ws'
import { createTurns } from '../turns'
import { Connection } from './connection'
import { strangersLimit } from './messageLimit'
import { beginRun } from './runs'
import { cleanUp, syncTables } from './tables'

export type { Editor } from '../../src/database/engine/editor'
export { takeInBackup } from './backup'
export { transaction } from './records'
export { noteMadeUp } from './runs'
export { changedSince, readAsServer, writeAsServer, writeInside } from './services'

export interface SyncService {
  close(): Promise<void>
  connectedDevices(): number
  /** For trying things out: what a device must cope with. */
  sendError(message: string): void
  resetClients(options: { recovers: boolean }): void
  setAway(away: boolean): void
}

/**
 * Serves the devices at "/sync". Several processes may do so with one database. `onPutBack` is called for each device that
 * proves that an old copy of the data was put back.
 */
export async function attachSync(server: Server, pool: Pool, onPutBack = async () => {}): Promise<SyncService> {
  await pool.query(syncTables)
  await beginRun(pool)
  const serviceId = (await pool.query('select id from sync_service')).rows[0].id
  const connections = new Set<Connection>()
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: strangersLimit,
    perMessageDeflate: { threshold: 20_000 },
  })
  const downloads = createTurns(3)
  let isAway = false
  const checkAll = () => connections.forEach((connection) => connection.check())

  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy())
    if (isAway || request.url?.split('?')[0] !== '/sync') return void socket.destroy()
    sockets.handleUpgrade(request, socket, head, (webSocket) => {
      const connection = new Connection(webSocket, pool, serviceId, downloads, checkAll, onPutBack)
      connections.add(connection)
      webSocket.on('close', () => connections.delete(connection))
    })
  })
  const listener = new UnitListener(pool, (owner) => {
    for (const connection of connections) if (!owner || connection.follows(owner)) connection.wake()
  })
  await listener.connect()
  const checks = setInterval(checkAll, 30_000)
  const cleaning = setInterval(() => cleanUp(pool).catch(console.error), 24 * 3600_000)
  await cleanUp(pool)

  return {
    async close() {
      clearInterval(checks)
      clearInterval(cleaning)
      await listener.close()
      for (const socket of sockets.clients) socket.terminate()
      sockets.close()
    },
    connectedDevices: () => connections.size,
    sendError(message) {
      for (const connection of connections) connection.send({ kind: 'error', message })
    },
    resetClients({ recovers }) {
      const message = 'The service asks its devices to begin anew'
      for (const connection of connections) connection.send({ kind: 'reset', recovers, message })
    },
    setAway(away) {
      isAway = away
      if (away) for (const socket of sockets.clients) socket.terminate()
    },
  }
}

/** Gets a notice from the database for every new unit, whichever process has stored it. */
class UnitListener {
  private client: pg.Client | null = null
  private isClosed = false

  constructor(
    private readonly pool: Pool,
    private readonly onUnits: (owner: string | null) => void,
  ) {}

  async connect(): Promise<void> {
    if (this.isClosed) return
    const client = new pg.Client(this.pool.options)
    this.client = client
    client.on('notification', ({ payload }) => this.onUnits(payload!))
    client.on('error', () => client.end().catch(() => {}))
    // Every attempt to connect ends here, also one that never succeeded.
    client.on('end', () => this.reconnect())
    await client.connect()
    await client.query('listen sync')
    // Units may have been stored while the connection was down, so every device is served once.
    this.onUnits(null)
  }

  async close(): Promise<void> {
    this.isClosed = true
    await this.client?.end()
  }

  private reconnect(): void {
    this.client = null
    if (!this.isClosed) setTimeout(() => this.connect().catch(() => {}), 500)
  }
}
