import type { WebSocket } from 'ws'
import type { News } from '../../src/database/engine/sync/protocol'
import type { Feed } from './feed'

/** So many characters a slow tablet reads and checks without a visible pause. */
const partSize = 150_000
const patience = 30_000

/** Sends news in parts, each after the connection has taken the one before, and stops when the connection closes. */
export async function sendNews(
  socket: WebSocket,
  { position, units, confirmed }: Feed,
  { answers, complete }: Pick<News, 'answers' | 'complete'>,
): Promise<void> {
  const parts = inParts(units)
  for (const [index, part] of parts.entries()) {
    if (socket.readyState !== socket.OPEN) return
    const isLast = index === parts.length - 1
    const news: Omit<News, 'units'> = {
      kind: 'news',
      answers,
      cursor: JSON.stringify(position),
      time: Date.now(),
      confirmed: isLast ? confirmed : [],
      complete: isLast ? complete : {},
      progress: (index + 1) / parts.length,
    }
    await send(socket, `${JSON.stringify(news).slice(0, -1)},"units":[${part.join(',')}]}`)
  }
}

function inParts(units: readonly string[]): string[][] {
  const parts: string[][] = [[]]
  let size = 0
  for (const unit of units) {
    if (size > partSize) {
      parts.push([])
      size = 0
    }
    parts.at(-1)!.push(unit)
    size += unit.length
  }
  return parts
}

/** The server closes a connection whose device has stopped reading, or others would wait for it. */
async function send(socket: WebSocket, text: string): Promise<void> {
  const giveUp = setTimeout(() => socket.terminate(), patience)
  await new Promise((sent) => socket.send(text, sent))
  clearTimeout(giveUp)
}
