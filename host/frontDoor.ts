import type { Server as HttpServer } from 'node:http'
import { createServer, type Server, type Socket } from 'node:net'

export interface Doors {
  /** This machine's own browser, over loopback. */
  counter: HttpServer
  /** With the network setting: devices that have the certificate, and those that don't yet. */
  network?: { secure: HttpServer; welcome: HttpServer }
}

const tlsHandshake = 0x16
const patience = 60_000

/** One port for everybody: leads each connection to the server that is meant for it. */
export async function openFrontDoor(port: number, { counter, network }: Doors) {
  const visitors = new Set<Socket>()
  const lead = (socket: Socket) => {
    visitors.add(socket.on('close', () => visitors.delete(socket)))
    if (!network || isLoopback(socket)) return void counter.emit('connection', socket)
    socket.on('error', () => socket.destroy())
    socket.setTimeout(patience, () => socket.destroy())
    socket.once('data', (start) => {
      socket.setTimeout(0)
      socket.pause()
      socket.unshift(start)
      const server = start[0] === tlsHandshake ? network.secure : network.welcome
      server.emit('connection', socket)
      process.nextTick(() => socket.resume())
    })
  }
  // Node.js ends connections that send too slowly, but only on servers that listen. These get theirs from the front
  // door, so they are told that they listen.
  for (const server of [counter, network?.secure, network?.welcome]) server?.emit('listening')
  const servers = [await listen(lead, port, network ? '0.0.0.0' : '127.0.0.1'), ...(await alsoOnIpv6(lead, port))]
  return {
    async close() {
      for (const server of servers) server.close()
      for (const socket of visitors) socket.destroy()
    },
  }
}

/** Some programs look for "localhost" at ::1. A machine without IPv6 has no such address, which is fine. */
const alsoOnIpv6 = (lead: (socket: Socket) => void, port: number) =>
  listen(lead, port, '::1').then(
    (server) => [server],
    (failure: NodeJS.ErrnoException) => {
      if (failure.code === 'EADDRINUSE') throw failure
      return []
    },
  )

/** Packets to these addresses can only come from this machine. */
const isLoopback = ({ localAddress }: Socket) => localAddress === '127.0.0.1' || localAddress === '::1'

function listen(lead: (socket: Socket) => void, port: number, host: string): Promise<Server> {
  const server = createServer(lead)
  return new Promise((listening, failed) => {
    server.once('error', failed).listen(port, host, () => listening(server))
  })
}
