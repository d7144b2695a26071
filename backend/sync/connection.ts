import type { Pool } from 'pg'
import type { WebSocket } from 'ws'
import { readJson } from '../../src/common/readJson'
import type { DeviceMessage, Follow, ServerMessage, Unit, Wanted } from '../../src/database/engine/sync/protocol'
import { endSession } from '../accounts'
import { isDatabaseAway } from '../postgres'
import { identify, isLoggedIn, type Identity } from '../syncTokens'
import { tellTrouble } from '../trouble'
import type { Turns } from '../turns'
import { checkPosition, newsSince, recordsSince, type Feed, type Follower, type Position } from './feed'
import { allowLongMessages } from './messageLimit'
import { openCounters, writerOf, type SentUnit } from './records'
import { isMadeUpFor, latestRun, sharedWith } from './runs'
import { sendNews } from './sendNews'
import { ownersFor } from './tables'
import { takeIn } from './takeIn'

/** A device that hears nothing for 15 seconds takes its connection for dead and opens another. */
const signOfLifeEvery = 5000

/**
 * The connection of one device: takes in the units that the device sends, and sends it the restaurant's news in order.
 */
export class Connection {
  private identity: Identity | null = null
  private follower: Follower | null = null
  private position: Position | null = null
  private answers: Follow['number']
  private work: Promise<unknown> = Promise.resolve()
  private isWoken = false
  private heardAt = Date.now()

  constructor(
    private readonly socket: WebSocket,
    private readonly pool: Pool,
    private readonly serviceId: string,
    private readonly downloads: Turns,
    /** A log-out ends all tokens of a session, and other connections may be using them. */
    private readonly onLogOut: () => void,
    /** This device knows of units that the data lack. */
    private readonly onPutBack: () => Promise<void>,
  ) {
    socket.on('message', (data) => {
      if (this.identity) this.heardAt = Date.now()
      this.next(() => this.answer(readJson(String(data), this.identity ? 1e6 : 50) as DeviceMessage))
    })
    socket.on('error', () => socket.terminate())
    this.tellTime()
  }

  follows = (owner: string): boolean => this.follower?.owners.includes(owner) ?? false

  /** Devices send something every few seconds. A broken network doesn't always report that a connection has ended. */
  check(): void {
    if (Date.now() - this.heardAt > 60_000) return this.socket.terminate()
    this.next(async () => {
      if (this.identity && !(await isLoggedIn(this.pool, this.identity))) this.turnAway()
    })
  }

  /** Somebody has written: the device gets what is new to it. */
  wake(): void {
    if (this.isWoken) return
    this.isWoken = true
    this.next(async () => {
      this.isWoken = false
      if (this.follower) await this.catchUp()
    })
  }

  send(message: ServerMessage): void {
    this.socket.send(JSON.stringify(message))
  }

  /** Messages and news are worked off one at a time, so that every answer builds on what was sent before it. */
  private next(step: () => Promise<void>): void {
    this.work = this.work
      .then(() => (this.isOpen ? step() : undefined))
      .catch((error: Error) => {
        if (this.identity && !isDatabaseAway(error)) tellTrouble('Device sync failed:', error)
        this.socket.close(1011)
      })
  }

  private get isOpen(): boolean {
    return this.socket.readyState === this.socket.OPEN
  }

  private async answer(message: DeviceMessage): Promise<void> {
    if ('token' in message) return this.admit(message)
    if (message.kind === 'ping' && this.identity) return this.tellTime()
    if (message.kind !== 'push' || !this.follower) return this.socket.close(1008)

    const outcome = await takeIn(this.pool, this.follower, await this.withPast(message.units))
    // The device learns that its units have arrived by getting them back as news, which the database announces by
    // itself.
    if ('known' in outcome && !outcome.known.length) return
    if ('known' in outcome) return this.catchUp(outcome.known)
    await this.catchUp()
    this.send({ kind: 'refused', unit: outcome.refused, reason: outcome.reason })
  }

  private async admit(message: DeviceMessage & { token: string }): Promise<void> {
    this.identity = await identify(this.pool, message.token)
    if (!this.identity) return this.turnAway()
    if (message.kind === 'follow') return this.follow(this.identity, message)
    if (message.kind === 'logOut') {
      await endSession(this.pool, this.identity.session)
      this.onLogOut()
    }
    this.send({ kind: 'done' })
    this.socket.close()
  }

  private tellTime(): void {
    this.send({ kind: 'clock', time: Date.now() })
  }

  private turnAway(): void {
    this.send({ kind: 'error', message: 'This device is not logged in', isLoggedOut: true })
    this.socket.close(1008)
  }

  private async follow(identity: Identity, message: Follow): Promise<void> {
    const { number, device, cursor, wanted, missing, unsent } = message
    allowLongMessages(this.socket)
    const owners = ownersFor(identity)
    await openCounters(this.pool, owners)
    // A device of an earlier version also takes in what is still on its way when it follows again. Only this side knows how
    // far it will be then.
    const reached = number === undefined ? this.position : null
    const position =
      cursor === null ? { service: this.serviceId, numbers: {}, units: {} } : (reached ?? this.read(cursor))
    const began = await latestRun(this.pool, position)
    const state = position && (await checkPosition(this.pool, owners, position))
    if (!position || state === 'unknown') {
      if (position && !(await isMadeUpFor(this.pool, position))) await this.onPutBack()
      return this.send({ kind: 'reset', recovers: true, message: 'The service has started anew' })
    }

    this.follower = { ...writerOf(identity, device), owners, wanted, unsent }
    this.position = { ...position, began }
    this.answers = number
    const whole = state === 'forgotten' ? Object.keys(wanted) : missing
    const complete = Object.fromEntries(whole.map((type) => [type, wanted[type]]))
    await (whole.length ? this.download([], complete) : this.catchUp([], complete))
  }

  private async catchUp(confirmed: string[] = [], complete?: Wanted): Promise<void> {
    const news = await newsSince(this.pool, this.follower!, this.position!)
    await (news ? this.pass({ ...news, confirmed }, complete) : this.download(confirmed, complete))
  }

  /** Sending whole collections takes much memory, so only a few devices get them at the same time. */
  private async download(confirmed: string[], complete?: Wanted): Promise<void> {
    const signsOfLife = setInterval(() => this.tellTime(), signOfLifeEvery)
    await this.downloads(async () => {
      if (!this.isOpen) return
      const feed = await recordsSince(this.pool, this.follower!, this.position!, Object.keys(complete ?? {}))
      await this.pass({ ...feed, confirmed: [...feed.confirmed, ...confirmed] }, complete)
    }).finally(() => clearInterval(signsOfLife))
  }

  private async withPast(units: readonly Unit[]): Promise<SentUnit[]> {
    const knew = new Map<Unit['seen'], Position['numbers']>()
    for (const { seen } of units) if (!knew.has(seen)) knew.set(seen, await this.knownAt(seen))
    return units.map((unit) => ({ ...unit, knew: knew.get(unit.seen)! }))
  }

  private async knownAt(cursor: Unit['seen']): Promise<Position['numbers']> {
    const position = cursor && this.read(cursor)
    // The till had heard nothing yet, or another server.
    if (!position) return {}
    return position.began === this.position!.began ? position.numbers : sharedWith(this.pool, position)
  }

  /** Null for a cursor of another server, or of this one from before cursors named units. */
  private read(cursor: string): Position | null {
    const position = readJson(cursor, 50) as Position
    return position.service === this.serviceId && position.units ? position : null
  }

  /** Sends news. With `complete`, even an empty one, also when only the position has changed. */
  private async pass(feed: Feed, complete?: Wanted): Promise<void> {
    this.position = feed.position
    if (feed.units.length || feed.confirmed.length || complete) {
      await sendNews(this.socket, feed, { answers: this.answers, complete: complete ?? {} })
    }
  }
}
