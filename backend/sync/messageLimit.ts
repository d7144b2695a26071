import type { WebSocket } from 'ws'

/** Most bytes of one message, unpacked. A device's first one lists all of its unsent writes. */
export const strangersLimit = 2e6
const devicesLimit = 64e6

interface Limited {
  _maxPayload: number
}

/** `ws` drops what is too long unread, but has one limit for all sockets: a single one's is raised in its insides. */
export function allowLongMessages(socket: WebSocket): void {
  const insides = socket as unknown as { _receiver: Limited; _extensions: { [name: string]: Limited } }
  for (const reader of [insides._receiver, ...Object.values(insides._extensions)]) reader._maxPayload = devicesLimit
}
