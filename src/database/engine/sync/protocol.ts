/** What devices and the sync service say to each other, as JSON over one WebSocket. */
import type { Patch } from '../../schema/changes'

/** One write block: it counts whole or not at all, and once, whatever happens on its way. */
export interface Unit {
  /** Empty where the service hands on what others wrote. */
  readonly id: string
  readonly changes: readonly Change[]
  /** How far the device had followed the service when it wrote this. */
  readonly seen?: Cursor | null
}

/** A whole record, a patch to one, or neither: then it is deleted. */
export interface Change {
  readonly type: string
  readonly id: string
  readonly record?: object
  readonly patch?: Patch
}

/**
 * The collections that a device holds, each from which id on ("" for all of it). Whose records it gets is not for the
 * device to say.
 */
export type Wanted = { readonly [type: string]: string }

/** How far a device has followed the service; only the service reads it. */
export type Cursor = string

export type DeviceMessage =
  | Follow
  | { kind: 'push'; units: Unit[] }
  | { kind: 'ping' }
  /** Each on a line of its own: whether a token is good; and the end of all tokens that came with it. */
  | { kind: 'logIn' | 'logOut'; token: string }

/** A device's first message, and again when the device wants something else. */
export interface Follow {
  kind: 'follow'
  token: string
  /** This copy of the database. */
  device: string
  cursor: Cursor | null
  wanted: Wanted
  /** Collections to be sent whole. */
  missing: string[]
  /** Units that the service may have or not. */
  unsent: string[]
}

export type ServiceMessage =
  | News
  /** The first message on a line, the answer to a ping, and a sign of life while a device waits for its turn. */
  | { kind: 'clock'; time: number }
  /** The answer to a log-in or log-out. */
  | { kind: 'done' }
  /** The service can never take this unit in; the device takes it back. */
  | { kind: 'refused'; unit: string; reason: string }
  | { kind: 'error'; message: string; isLoggedOut?: boolean }
  /** The service can't go on from the device's cursor. */
  | { kind: 'reset'; recovers: boolean; message: string }

export interface News {
  kind: 'news'
  cursor: Cursor
  /** The service's clock, in milliseconds. */
  time: number
  units: Unit[]
  /** Unsent units that the service has after all, besides those above. */
  confirmed: string[]
  /** Collections that are among these units as a whole, as they were wanted: what is not there is no more. */
  complete: Wanted
  /** Up to 1; long news comes in parts, and nothing counts before the last one is there. */
  progress: number
}

/** Records by collection and id. */
export type Touched = ReadonlyMap<string, ReadonlySet<string>>

export function touchedBy(changes: readonly Change[]): Touched {
  const touched = new Map<string, Set<string>>()
  for (const { type, id } of changes) touched.set(type, (touched.get(type) ?? new Set()).add(id))
  return touched
}
