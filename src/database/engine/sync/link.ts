import { now } from '../../../common/clock'
import type { SocketListener, SyncSocket } from '../../../platform/syncSocket'
import { after, every, wait } from '../../../platform/timers'
import type { RecordType } from '../../schema/kinds'
import type { Values } from '../../schema/records'
import type { Disk, Notes } from '../disk'
import { matcher } from '../query'
import type { Realm } from '../realm'
import type { Replica, ServerRecord } from '../replica'
import type { StoredRecord } from '../results'
import type { Settle } from '../settle'
import type { Subscription } from '../subscription'
import { Backlog } from './backlog'
import {
  touchedBy,
  type Change,
  type DeviceMessage,
  type News,
  type ServerMessage,
  type Unit,
  type Wanted,
} from './protocol'
import type { ServerClock } from './serverClock'
import { Steps } from './steps'

export interface SyncEvents {
  onError(error: Error): void
  /**
   * The disk refuses writes. They go on in memory and to the server, and are stored as soon as the disk takes them
   * again.
   */
  onDiskFailure(error: unknown): void
  /** The server doesn't accept this device's log-in. The connection keeps trying, and calls this at every refusal. */
  onLoggedOut(): void
  /**
   * The server can't continue from this device's copy. The copy is fetched anew, and unsent writes are applied to it.
   */
  onBeforeReset(): void
  /** `setBack`: what the server had told this device otherwise, and doesn't get back. */
  onAfterReset(setBack: readonly Change[]): void
  /** The server can't continue and the unsent writes can't be applied to a new copy either. */
  onResetFailed(): void
  /** How much of the first download has arrived, from 0 to 1. */
  onProgress(progress: number): void
}

export interface LinkOptions {
  realm: Realm
  replica: Replica
  disk: Disk
  notes: Notes
  clock: ServerClock
  token: string
  open(listener: SocketListener): SyncSocket
  events: SyncEvents
  settle: Settle
}

const retryDelays = [100, 500, 1000]
/** A line that was cut stays silent when it is back: only a new connection brings a guest's order then. */
const pingEvery = 2000
const clockCheckedEvery = 1000
/** How long the server may be silent: at work, and when it has only to say that it is there or to take in some units. */
const patience = { atWork: 15_000, there: 3000, unit: 50 }
/** A device that has slept through it may never have a quiet hour awake. */
const longSilence = 3600_000
/** At most so many units are sent at once. */
const handful = 200
/** So many groups of records are shown at once; after each such portion the window can draw and react. */
const portion = 100
/** Longer messages are read in a turn of the event loop of their own. */
const longMessage = 100_000

/** Keeps this device and the server in step: sends the units that were written here, takes in everything else. */
export class SyncLink {
  /** The server has told all that was new since the connection broke. */
  isFollowing = false
  private subscriptions: readonly Subscription[] = []
  private conditions = new Map<RecordType, (record: object) => boolean>()
  private socket: SyncSocket | null = null
  /** The server has sent its first message on this connection. */
  private isGreeted = false
  /** A slow line has so many milliseconds more for each answer. */
  private lag = 0
  /**
   * The server's time at the first connection, at the first after a long silence, or when the device last told what it
   * needs. It decides which days the device holds, and stays fixed between, so that records don't disappear during the
   * evening.
   */
  private beganAt: number | null = null
  /** How often this device has told what it needs. What answers an earlier time is out of date. */
  private follows = 0
  private isStopped = false
  private isResetting = false
  private setBack: readonly Change[] = []
  private attempts = 0
  private readonly inFlight = new Set<string>()
  /** Units that aren't on the disk yet. */
  private readonly unkept = new Set<string>()
  /** Parts of news that isn't complete yet. */
  private backlog: Backlog | null = null
  private readonly steps = new Steps()
  private notes: Notes
  private readonly timers: (() => void)[]
  private stopWaiting: (() => void) | null = null
  private readonly waiting = new Set<() => void>()

  constructor(private readonly options: LinkOptions) {
    const { notes, clock } = options
    this.notes = notes
    this.timers = [
      every(pingEvery, () => this.ping()),
      every(clockCheckedEvery, () => (clock.isInDoubt ? this.ping() : clock.keepUp())),
    ]
  }

  /**
   * Tells which records the device needs. Resolves when all of them have been here once. Said again, it takes off the
   * device what has become too old since.
   */
  subscribe(subscriptions: readonly Subscription[]): Promise<void> {
    this.subscriptions = subscriptions
    if (!this.socket) this.connect()
    else this.steps.inTurn(() => this.isGreeted && this.followAnew())
    return new Promise((resolve) => {
      if (this.notes.isFilled) resolve()
      else this.waiting.add(resolve)
    })
  }

  /**
   * If the server had a write that a crash then took off this device, what the write owes would be lost unnoticed. And
   * the server, which trusts a device to know its own writes, would keep a bill that was computed without this one.
   */
  sendOnceKept({ id }: Unit, kept: Promise<void>): void {
    this.unkept.add(id)
    void kept.then(() => {
      this.unkept.delete(id)
      this.push()
    })
  }

  /** Sends the unsent units, unless the server has yet to answer an earlier push. */
  push(): void {
    const { unsent } = this.options.replica
    if (this.isStopped || !this.isFollowing || this.inFlight.size) return
    const firstUnkept = unsent.findIndex(({ id }) => this.unkept.has(id))
    const units = unsent.slice(0, firstUnkept < 0 ? handful : Math.min(firstUnkept, handful))
    if (!units.length) return
    for (const { id } of units) this.inFlight.add(id)
    this.expectAnswer(patience.there + patience.unit * units.length)
    this.send({ kind: 'push', units })
  }

  close(): void {
    this.isStopped = true
    this.steps.clear()
    for (const stop of this.timers) stop()
    this.socket?.close()
  }

  private connect(): void {
    this.socket = this.options.open({
      onOpen: (lag = 0) => {
        this.lag = lag
        this.expectAnswer()
      },
      onMessage: (text) => this.receive(text),
      onClose: () => this.steps.inTurn(() => this.reconnect()),
    })
  }

  private reconnect(): void {
    this.isGreeted = false
    this.stopFollowing()
    this.stopWaiting?.()
    this.stopWaiting = null
    if (this.isStopped) return
    // A first download that broke off begins anew.
    if (!this.notes.isFilled) this.options.events.onProgress(0)
    const delay = retryDelays[Math.min(this.attempts++, retryDelays.length - 1)]
    after(delay, () => !this.isStopped && this.connect())
  }

  private send(message: DeviceMessage): void {
    this.socket!.send(JSON.stringify(message))
    this.expectAnswer()
  }

  private ping(): void {
    if (!this.isGreeted) return
    // On a slow line, parts of a long download are longer on their way.
    if (this.isFollowing && !this.backlog) this.expectAnswer(patience.there)
    this.send({ kind: 'ping' })
  }

  /** A broken connection may never report its end, so a missing answer closes it. */
  private expectAnswer(limit = patience.atWork): void {
    this.stopWaiting ??= after(limit + this.lag, () => this.socket?.close())
  }

  private stopFollowing(): void {
    this.isFollowing = false
    this.backlog = null
    this.inFlight.clear()
  }

  private follow(): void {
    this.stopFollowing()
    const wanted = this.wanted()
    this.noteHeld(wanted)
    const { cursor, device, held } = this.notes
    const missing = Object.keys(wanted).filter((type) => held[type] === undefined)
    this.send({
      kind: 'follow',
      number: ++this.follows,
      token: this.options.token,
      device,
      cursor: this.isResetting ? null : cursor,
      wanted,
      missing,
      unsent: this.options.replica.unsent.map(({ id }) => id),
    })
  }

  /**
   * Browsers deliver all waiting messages without a pause, which would freeze the window if several are long. So each
   * long one waits for a turn of its own. By then the time in it is out of date, and isn't used.
   */
  private receive(text: string): void {
    this.stopWaiting?.()
    this.stopWaiting = null
    if (text.length > longMessage) return this.steps.later(() => this.attendTo(JSON.parse(text) as ServerMessage))
    const message = JSON.parse(text) as ServerMessage
    if ('time' in message) this.options.clock.hear(message.time)
    this.steps.inTurn(() => this.attendTo(message))
  }

  private attendTo(message: ServerMessage): void {
    this.take(message)
    if (!this.isStopped && !this.steps.isBusy && (!this.isFollowing || this.backlog)) this.expectAnswer()
  }

  private take(message: ServerMessage): void {
    switch (message.kind) {
      case 'clock':
        return this.greet(message.time)
      case 'news':
        if ((message.answers ?? this.follows) === this.follows) this.takePart(message)
        return
      case 'refused':
        return this.takeBack(message)
      case 'error':
        if (message.isLoggedOut) return this.options.events.onLoggedOut()
        return this.options.events.onError(new Error(message.message))
      case 'reset':
        return this.reset(message)
    }
  }

  private greet(time: number): void {
    if (this.isGreeted) return
    this.isGreeted = true
    if (!this.beganAt || time - this.notes.heardAt > longSilence) this.beganAt = this.noEarlier(time)
    this.follow()
  }

  private followAnew(): void {
    // A device that has just woken doesn't know the time yet.
    if (!this.options.clock.isInDoubt) this.beganAt = this.noEarlier(now())
    this.follow()
  }

  /** A server whose clock was lost in a power cut would have the device fetch all of its years. */
  private noEarlier(time: number): number {
    return Math.max(time, this.notes.heardAt)
  }

  /**
   * Reads and checks one part of the news at a time, so that the window never freezes. Nothing is shown or stored
   * before the last part is there.
   */
  private takePart(part: News): void {
    const { replica } = this.options
    const backlog = (this.backlog ??= new Backlog(this.tieOf))
    for (const unit of part.units) {
      backlog.addUnit({ ...unit, changes: unit.changes.map((change) => replica.check(change)) })
    }
    if (!this.notes.isFilled) this.options.events.onProgress(part.progress)
    if (part.progress < 1) return
    this.backlog = null
    for (const change of this.goneFrom(part, backlog)) backlog.add(change)
    if (this.isResetting) this.bringBack(backlog)
    this.takeWhole({ ...part, units: backlog.units }, backlog)
  }

  /**
   * Shows news in portions, because thousands of records at once would freeze the screens. Records with unsent writes
   * come last, and the disk gets everything in one step.
   */
  private takeWhole(news: News, backlog: Backlog): void {
    const { realm, replica } = this.options
    if (backlog.changes.length <= portion) return this.takeIn(news, backlog.changes)

    const { groups, others } = backlog.apartFrom(replica.unsent)
    const shown: ServerRecord[] = []
    const showPortion = () => {
      const { commit, confirmed } = replica.receive(groups.splice(0, portion).flat(), new Set(), this.isWanted)
      shown.push(...confirmed)
      realm.announce(commit)
    }
    const portions = Array.from({ length: Math.ceil(groups.length / portion) }, () => showPortion)
    this.steps.spread([...portions, () => this.takeIn(news, others, shown)])
  }

  private takeIn({ cursor, units, confirmed, complete }: News, changes: Change[], shown: ServerRecord[] = []): void {
    const { realm, replica, clock } = this.options
    const own = new Set(replica.unsent.map(({ id }) => id))
    const settled = new Set([...units.map(({ id }) => id), ...confirmed].filter((id) => own.has(id)))
    const held = { ...this.notes.held, ...complete }
    const isComplete = this.types().every(({ name }) => held[name] !== undefined)
    this.notes = { ...this.notes, ...clock.notes, cursor, held, isFilled: this.notes.isFilled || isComplete }
    replica.seen = cursor
    realm.asOne(() => {
      this.apply(changes, settled, shown)
      if (replica.unsent.length) this.settle(units.filter(({ id }) => !own.has(id)).flatMap((unit) => unit.changes))
    })

    for (const id of settled) this.inFlight.delete(id)
    this.attempts = 0
    const wasFollowing = this.isFollowing
    this.isFollowing = true
    if (isComplete) this.finishDownload()
    // Not before: what had ended here may run again by now, and the news may only tell what has changed in it.
    if (!wasFollowing) this.dropUnwanted()
    this.push()
  }

  /**
   * Computes bills anew where this device's unsent writes meet the news. The server does the same when it gets them;
   * doing it here shows the right sum at once, even on a slow network.
   */
  private settle(theirs: readonly Change[]): void {
    const { realm, replica, settle, events } = this.options
    if (!theirs.length) return
    const mine = touchedBy(replica.unsent.flatMap((unit) => unit.changes))
    try {
      realm.write((edit) => settle(edit, mine, touchedBy(theirs)))
    } catch (error) {
      events.onError(error as Error)
    }
  }

  /** The server gets back what devices write, and whatever it lacks that unsent writes are about. */
  private bringBack({ changes }: Backlog): void {
    const { replica, disk } = this.options
    const touched = touchedBy(replica.unsent.flatMap((unit) => unit.changes))
    const subscriptions = new Map(this.subscriptions.map((each) => [each.type.name, each]))
    const comesBack = ({ type: name, id, record }: Change) => {
      const { type, comesBack: ofDevices } = subscriptions.get(name)!
      const known = replica.serverRecord(type, id) ?? record
      return (ofDevices && known && matcher(ofDevices)(known)) || (!record && touched.get(name)?.has(id))
    }
    this.setBack = replica.changedBy(changes.filter((change) => !comesBack(change)))
    replica.bringBack(changes.filter(comesBack), this.notes.heardAt)
    if (!replica.unsent.length) return
    const kept = replica.unsent.map((unit) => disk.keepUnit(unit, []))
    this.sendOnceKept(replica.unsent[0], kept[0])
  }

  /**
   * A deletion for each record here that the server didn't send with a complete collection. An old one with unsent
   * writes stays until the server has those, unless the server may have lost it.
   */
  private goneFrom({ complete, confirmed }: News, backlog: Backlog): Change[] {
    const { replica } = this.options
    const unsent = replica.unsent.filter((unit) => !confirmed.includes(unit.id))
    const touched = touchedBy(unsent.flatMap((unit) => unit.changes))
    const stays = (type: RecordType, id: string) => !this.isResetting && touched.get(type.name)?.has(id)
    return this.types().flatMap((type) => {
      const since = complete[type.name]
      if (since === undefined) return []
      return [...replica.serverRecords(type)]
        .filter(({ _id: id }) => (id >= since || !stays(type, id)) && !backlog.touches(type.name, id))
        .map(({ _id: id }) => ({ type: type.name, id }))
    })
  }

  private finishDownload(): void {
    if (this.isResetting) this.options.events.onAfterReset(this.setBack)
    this.isResetting = false
    for (const resolve of this.waiting) resolve()
    this.waiting.clear()
  }

  private takeBack({ unit: id, reason }: ServerMessage & { kind: 'refused' }): void {
    const unit = this.options.replica.unsent.find((each) => each.id === id)
    this.inFlight.clear()
    if (unit) void this.options.disk.keepRefused(unit)
    this.apply([], new Set([id]))
    this.options.events.onError(new Error(`The server refused a write: ${reason}`))
    this.push()
  }

  private reset({ recovers, message }: ServerMessage & { kind: 'reset' }): void {
    const { events } = this.options
    if (!this.isResetting) {
      events.onError(new Error(message))
      events.onBeforeReset()
    }
    if (!recovers) {
      this.close()
      return events.onResetFailed()
    }
    this.isResetting = true
    // The cursor stays on the disk: if the page ends now, the next one learns of the reset too.
    this.notes = { ...this.notes, held: {} }
    this.follow()
  }

  private apply(changes: readonly Change[], settled: ReadonlySet<string>, shown: ServerRecord[] = []): void {
    const { realm, replica, disk } = this.options
    const { commit, confirmed } = replica.receive(changes, settled, this.isWanted)
    void disk.keepNews(shown.concat(confirmed), settled, this.notes, replica)
    // A new order has already taken much of this frame to check and store, so the screens are told in the next turn.
    const isNews = this.isFollowing && !settled.size && changes.some(({ record }) => record)
    if (commit.size) realm.announce(commit, isNews ? wait(0) : undefined)
  }

  private noteHeld(wanted: Wanted): void {
    this.conditions = new Map(this.subscriptions.map(({ type, where }) => [type, matcher(where)]))
    const { held, conditions: known } = this.notes
    const conditions = Object.fromEntries(
      this.subscriptions.map(({ type, where, lasting }) => [
        type.name,
        JSON.stringify({ ...where, lasting: lasting && true }),
      ]),
    )
    const isHeld = ([type, since]: [string, string]) => conditions[type] === known[type] && held[type] <= since
    this.notes = { ...this.notes, conditions, held: Object.fromEntries(Object.entries(wanted).filter(isHeld)) }
  }

  private dropUnwanted(): void {
    const { replica } = this.options
    const wanted = this.wanted()
    const unwanted = this.subscriptions.flatMap(({ type, lasting }) => {
      const since = wanted[type.name]
      const lasts = new Set(lasting?.(replica, since).map(({ _id }) => _id))
      const isNeeded = (record: StoredRecord) =>
        this.isWanted(type, record) && (record._id >= since || lasts.has(record._id))
      return [...replica.serverRecords(type)]
        .filter((record) => !isNeeded(record) && !replica.isUnsent(type, record._id))
        .map(({ _id: id }) => ({ type: type.name, id }))
    })
    if (unwanted.length) this.apply(unwanted, new Set())
  }

  private isWanted = (type: RecordType, record: StoredRecord): boolean => this.conditions.get(type)?.(record) ?? false

  private tieOf = ({ type: name, id, record }: Change): unknown => {
    const { type, tiedBy } = this.subscriptions.find((each) => each.type.name === name) ?? {}
    return type && tiedBy && ((this.options.replica.find(type, id) ?? record) as Values | undefined)?.[tiedBy]
  }

  private wanted(): Wanted {
    return Object.fromEntries(this.subscriptions.map(({ type, since }) => [type.name, since?.(this.beganAt!) ?? '']))
  }

  private types = (): RecordType[] => this.subscriptions.map(({ type }) => type)
}
