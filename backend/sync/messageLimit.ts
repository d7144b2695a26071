import type { WebSocket } from 'ws'

/** The longest message, in bytes after unpacking, that the server reads from a connection before a log-in. */
export const strangersLimit = 2e6
const devicesLimit = 64e6

interface Limited {
  _maxPayload: number
}

/**
 * A device's first message lists all its unsent writes and can be long. `ws` has one limit for all connections, so that
 * of a single one is raised in its private fields.
 */
export function allowLongMessages(socket: WebSocket): void {
  const insides = socket as unknown as { _receiver: Limited; _extensions: { [name: string]: Limited } }
  for (const reader of [insides._receiver, ...Object.values(insides._extensions)]) reader._maxPayload = devicesLimit
}
