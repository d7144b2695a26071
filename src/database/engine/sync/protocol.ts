/** What devices and the server say to each other, as JSON over one WebSocket. */
import type { Patch } from '../../schema/changes'

/** All that one write changed. It is stored whole or not at all, and only once, however often it is sent. */
export interface Unit {
  /** Empty in units of other devices. */
  readonly id: string
  readonly changes: readonly Change[]
  /** How far the device had received the server's units when it wrote this one. */
  readonly seen?: Cursor | null
}

/** A new or replaced record, or a patch to a stored one; with neither, the record is deleted. */
export interface Change {
  readonly type: string
  readonly id: string
  readonly record?: object
  readonly patch?: Patch
  /**
   * Of a record that a restored server gets back: when its device had last heard the server before, by the server's clock.
   */
  readonly asOf?: number
}

/**
 * The collections that a device needs, each with its lowest id ("" for all records). From which restaurant they come is
 * decided by the log-in.
 */
export type Wanted = { readonly [type: string]: string }

/** How far a device has received the server's units. Only the server reads this text. */
export type Cursor = string

export type DeviceMessage =
  | Follow
  | { kind: 'push'; units: Unit[] }
  | { kind: 'ping' }
  /** Asks whether a token is good, or ends the token's session. Each is sent on a connection of its own. */
  | { kind: 'logIn' | 'logOut'; token: string }

/** The first message on a connection, sent again when the device needs other records. */
export interface Follow {
  kind: 'follow'
  /** Counts these messages, so that the device knows what answers the latest. Earlier versions don't. */
  number?: number
  token: string
  /** The name of this copy of the database. */
  device: string
  cursor: Cursor | null
  wanted: Wanted
  /** Collections of which the server must send all records. */
  missing: string[]
  /** Ids of units that the server may or may not have received. */
  unsent: string[]
}

export type ServerMessage =
  | News
  /** The first message on a connection, the answer to a ping, and a sign of life during a long wait. */
  | { kind: 'clock'; time: number }
  /** The answer to a log-in or log-out. */
  | { kind: 'done' }
  /** The server will never store this unit, so the device undoes it. */
  | { kind: 'refused'; unit: string; reason: string }
  | { kind: 'error'; message: string; isLoggedOut?: boolean }
  /** The server can't continue from the device's cursor. */
  | { kind: 'reset'; recovers: boolean; message: string }

export interface News {
  kind: 'news'
  /** The number of the `follow` that this goes by. News that go by an earlier one than the device's latest don't count. */
  answers?: number
  cursor: Cursor
  /** The server's clock, in milliseconds. */
  time: number
  units: Unit[]
  /** Ids of this device's units that the server had stored already, besides those above. */
  confirmed: string[]
  /**
   * Collections of which the units above contain all records, each from its lowest id on. Records that the device has
   * and these lack were deleted.
   */
  complete: Wanted
  /** Long news comes in parts. This grows to 1 with the last one, and only then do the parts count. */
  progress: number
}

/** Records by collection and id. */
export type Touched = ReadonlyMap<string, ReadonlySet<string>>

export function touchedBy(changes: readonly Change[]): Touched {
  const touched = new Map<string, Set<string>>()
  for (const { type, id } of changes) touched.set(type, (touched.get(type) ?? new Set()).add(id))
  return touched
}
