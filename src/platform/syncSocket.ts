import { deviceKey } from './deviceKey'
import { serviceAnswers, throughHost } from './host'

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

/**
 * The server is asked over HTTP first: Firefox holds back WebSockets to an address where one has failed, after some
 * minutes of failures by up to a minute.
 */
export function openSyncSocket(url: string, listener: SocketListener): SyncSocket {
  const asking = new AbortController()
  let socket: WebSocket | null = null
  let isClosed = false
  const closed = () => {
    if (!isClosed) listener.onClose()
    isClosed = true
  }
  void serviceAnswers(url, asking.signal).then((isThere) => {
    if (isClosed) return
    if (!isThere) return closed()
    socket = new WebSocket(throughHost(url), deviceKey.asProtocols())
    socket.onopen = () => listener.onOpen()
    socket.onmessage = ({ data }: MessageEvent<string>) => !isClosed && listener.onMessage(data)
    socket.onclose = closed
  })
  return {
    send: (text) => socket?.send(text),
    close() {
      // `close` on a broken connection can take a minute, so the end is reported at once.
      asking.abort()
      socket?.close()
      closed()
    },
  }
}
