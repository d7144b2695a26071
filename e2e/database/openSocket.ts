import type { SocketListener, SyncSocket } from '../../src/platform/syncSocket'

/** A page without a host reaches the sync service by itself. */
export function openSocket(url: string, listener: SocketListener): SyncSocket {
  const socket = new WebSocket(url)
  socket.onopen = () => listener.onOpen()
  socket.onmessage = ({ data }) => listener.onMessage(data)
  socket.onclose = () => listener.onClose()
  return { send: (text) => socket.send(text), close: () => socket.close() }
}
