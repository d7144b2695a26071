import { deviceKey } from './deviceKey'
import { throughHost } from './host'

export interface SyncSocket {
  send(text: string): void
  close(): void
}

export interface SocketListener {
  onOpen(): void
  onMessage(text: string): void
  /** Also called for a connection that never opened. */
  onClose(): void
}

export function openSyncSocket(url: string, listener: SocketListener): SyncSocket {
  const socket = new WebSocket(throughHost(url), deviceKey.asProtocols())
  let isClosed = false
  const closed = () => {
    if (!isClosed) listener.onClose()
    isClosed = true
  }
  socket.onopen = () => listener.onOpen()
  socket.onmessage = ({ data }: MessageEvent<string>) => !isClosed && listener.onMessage(data)
  socket.onclose = closed
  return {
    send: (text) => socket.send(text),
    close() {
      // `close` on a broken connection can take a minute, so the end is reported at once.
      socket.close()
      closed()
    },
  }
}
