import { deviceKey } from './deviceKey'
import { serviceAnswers, throughHost } from './host'
import { after, every } from './timers'

export interface SyncSocket {
  send(text: string): void
  close(): void
}

export interface SocketListener {
  /** `lag` is how many milliseconds the line took to open. */
  onOpen(lag?: number): void
  onMessage(text: string): void
  /** Also called for a connection that never opened. */
  onClose(): void
}

const openingPatience = 3000

/**
 * The server is asked over HTTP first: Firefox holds back WebSockets to an address where one has failed, after some
 * minutes of failures by up to a minute.
 */
export function openSyncSocket(url: string, listener: SocketListener): SyncSocket {
  let socket: WebSocket | null = null
  let isClosed = false
  let stopWaiting = untilAnswered(url, (isThere, took) => {
    if (!isThere) return closed()
    const openedAt = performance.now()
    // A new line takes several answers to open.
    stopWaiting = after(openingPatience + 4 * took, close)
    socket = new WebSocket(throughHost(url), deviceKey.asProtocols())
    socket.onopen = () => {
      stopWaiting()
      listener.onOpen(performance.now() - openedAt)
    }
    socket.onmessage = ({ data }: MessageEvent<string>) => !isClosed && listener.onMessage(data)
    socket.onclose = closed
  })
  const closed = () => {
    stopWaiting()
    if (!isClosed) listener.onClose()
    isClosed = true
  }
  const close = () => {
    // `close` on a broken connection can take a minute, so the end is reported at once.
    socket?.close()
    closed()
  }
  return { send: (text) => socket?.send(text), close }
}

/**
 * What is asked while the line is cut is never answered, so the server is asked again and again. The first question, which
 * is mostly the only one, has more time, for a line that is slow. No more than two are open: a browser has six requests to
 * the host at a time, and dockets go that way, too.
 */
const askedEvery = [25_000, 2000]

/** Returns what ends the asking. */
function untilAnswered(url: string, onAnswer: (isThere: boolean, took: number) => void): () => void {
  const questions = askedEvery.map((ms, place) => {
    let latest: AbortController | null = null
    const ask = () => {
      latest?.abort()
      const { signal } = (latest = new AbortController())
      const askedAt = performance.now()
      void serviceAnswers(url, signal).then((isThere) => {
        if (signal.aborted) return
        stop()
        onAnswer(!!isThere, performance.now() - askedAt)
      })
    }
    const stopRepeating = every(ms, ask)
    if (place === 0) ask()
    return () => {
      stopRepeating()
      latest?.abort()
    }
  })
  const stop = () => questions.forEach((end) => end())
  return stop
}
