import type { SocketListener, SyncSocket } from '../../../platform/syncSocket'
import { after, every, wait } from '../../../platform/timers'
import type { RecordType } from '../../schema/kinds'
import type { Values } from '../../schema/records'
import type { Disk, Notes } from '../disk'
import { matcher } from '../query'
import type { Realm } from '../realm'
import type { Replica, ServiceRecord } from '../replica'
import type { StoredRecord } from '../results'
import type { Settle } from '../settle'
import type { Subscription } from '../subscription'
import { Backlog } from './backlog'
import { touchedBy, type Change, type DeviceMessage, type News, type ServiceMessage, type Wanted } from './protocol'
import type { ServerClock } from './serverClock'
import { Steps } from './steps'

export interface SyncEvents {
  onError(error: Error): void
  /** What is written now is in the window's memory and at the service, until the disk takes it after all. */
  onDiskFailure(error: unknown): void
  /** The service doesn't accept this device's log-in. It is asked again and again, each time with this call. */
  onLoggedOut(): void
  /** The service can't go on with this device's copy: it is fetched anew, and unsent writes go on top of it. */
  onBeforeReset(): void
  onAfterReset(): void
  /** The same, but the unsent writes can't be saved that way. */
  onResetFailed(): void
  /** Part of the first download that has arrived, 0 to 1. */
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

const retryDelays = [100, 500, 1000, 2000, 5000]
const pingEvery = 20_000
const clockCheckedEvery = 1000
const patience = 15_000
/** Most units that go out at once. */
const handful = 200
/** Most records, each with those that are tied to it, that the screens are shown at once. */
const portion = 100
/** Characters from which on a message is worth a turn of its own. */
const longMessage = 100_000

/** Keeps this device and the service in step: sends the units that were written here, takes in everything else. */
export class SyncLink {
  private subscriptions: readonly Subscription[] = []
  private conditions = new Map<RecordType, (record: object) => boolean>()
  private socket: SyncSocket | null = null
  /** The service has told its time on this line. */
  private isGreeted = false
  /** When it first did. What the device holds is reckoned from there, and stays as it is until then. */
  private beganAt: number | null = null
  private isFollowing = false
  private isStopped = false
  private isResetting = false
  private attempts = 0
  private readonly inFlight = new Set<string>()
  /** The parts so far of news whose last part is still to come. */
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

  /** Says what the device is to hold; resolves once all of that was here, at once if it was before. */
  subscribe(subscriptions: readonly Subscription[]): Promise<void> {
    this.subscriptions = subscriptions
    if (!this.socket) this.connect()
    else this.steps.inTurn(() => this.isGreeted && this.follow())
    return new Promise((resolve) => {
      if (this.notes.isFilled) resolve()
      else this.waiting.add(resolve)
    })
  }

  /** Sends what is unsent, unless an earlier push is still on its way. */
  push(): void {
    const { unsent } = this.options.replica
    if (!this.isFollowing || this.inFlight.size || !unsent.length) return
    const units = unsent.slice(0, handful)
    for (const { id } of units) this.inFlight.add(id)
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
      onOpen() {},
      onMessage: (text) => this.receive(text),
      onClose: () => this.steps.inTurn(() => this.reconnect()),
    })
    this.expectAnswer()
  }

  private reconnect(): void {
    this.isGreeted = false
    this.isFollowing = false
    this.backlog = null
    this.inFlight.clear()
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
    if (this.isGreeted) this.send({ kind: 'ping' })
  }

  /** A line can be dead without anybody saying so. */
  private expectAnswer(): void {
    this.stopWaiting ??= after(patience, () => this.socket?.close())
  }

  private follow(): void {
    const wanted = this.wanted()
    this.dropUnwanted(wanted)
    const { cursor, device, held } = this.notes
    this.send({
      kind: 'follow',
      token: this.options.token,
      device,
      cursor,
      wanted,
      missing: Object.keys(wanted).filter((type) => held[type] === undefined),
      unsent: this.options.replica.unsent.map(({ id }) => id),
    })
  }

  /**
   * A browser hands over all messages that lie ready in one go, so long ones wait unread for their turn. The time that
   * they tell is old by then.
   */
  private receive(text: string): void {
    if (text.length > longMessage) return this.steps.later(() => this.attendTo(JSON.parse(text) as ServiceMessage))
    const message = JSON.parse(text) as ServiceMessage
    if ('time' in message) this.options.clock.hear(message.time)
    this.steps.inTurn(() => this.attendTo(message))
  }

  private attendTo(message: ServiceMessage): void {
    this.stopWaiting?.()
    this.stopWaiting = null
    this.take(message)
    if (!this.isStopped && !this.steps.isBusy && (!this.isFollowing || this.backlog)) this.expectAnswer()
  }

  private take(message: ServiceMessage): void {
    switch (message.kind) {
      case 'clock':
        return this.greet(message.time)
      case 'news':
        return this.takePart(message)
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
    this.beganAt ??= time
    this.follow()
  }

  /** The long work is done part by part, so that the window never freezes; all of it counts with the last one. */
  private takePart(part: News): void {
    const { replica } = this.options
    const backlog = (this.backlog ??= new Backlog(this.tieOf))
    for (const unit of part.units) {
      backlog.addUnit({ ...unit, changes: unit.changes.map((change) => replica.check(change)) })
    }
    if (!this.notes.isFilled) this.options.events.onProgress(part.progress)
    if (part.progress < 1) return
    this.backlog = null
    this.addGone(part.complete, backlog)
    this.takeWhole({ ...part, units: backlog.units }, backlog)
  }

  /**
   * Thousands of records at once would freeze the screens, so they are shown in portions, each as it is in the end.
   * Those with unsent writes come last, and the disk gets all of it together.
   */
  private takeWhole(news: News, backlog: Backlog): void {
    const { realm, replica } = this.options
    if (backlog.changes.length <= portion) return this.takeIn(news, backlog.changes)

    const { groups, others } = backlog.apartFrom(replica.unsent)
    const shown: ServiceRecord[] = []
    const showPortion = () => {
      const { commit, confirmed } = replica.receive(groups.splice(0, portion).flat(), new Set(), this.isWanted)
      shown.push(...confirmed)
      realm.announce(commit)
    }
    const portions = Array.from({ length: Math.ceil(groups.length / portion) }, () => showPortion)
    this.steps.spread([...portions, () => this.takeIn(news, others, shown)])
  }

  private takeIn({ cursor, units, confirmed, complete }: News, changes: Change[], shown: ServiceRecord[] = []): void {
    const { replica, clock } = this.options
    const own = new Set(replica.unsent.map(({ id }) => id))
    const settled = new Set([...units.map(({ id }) => id), ...confirmed].filter((id) => own.has(id)))
    const held = { ...this.notes.held, ...complete }
    const isComplete = this.types().every(({ name }) => held[name] !== undefined)
    this.notes = { ...this.notes, ...clock.notes, cursor, held, isFilled: this.notes.isFilled || isComplete }
    replica.seen = cursor
    this.apply(changes, settled, shown)

    if (replica.unsent.length) this.settle(units.filter(({ id }) => !own.has(id)).flatMap((unit) => unit.changes))

    for (const id of settled) this.inFlight.delete(id)
    this.attempts = 0
    this.isFollowing = true
    if (isComplete) this.finishDownload()
    this.push()
  }

  /** The service settles what has met there; this shows it at once, also over a slow line. */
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

  /** Records of the completely sent collections that the service no longer has. */
  private addGone(complete: Wanted, backlog: Backlog): void {
    for (const type of this.types().filter(({ name }) => complete[name] !== undefined)) {
      for (const { _id: id } of this.options.replica.serviceRecords(type)) {
        if (id >= complete[type.name] && !backlog.touches(type.name, id)) backlog.add({ type: type.name, id })
      }
    }
  }

  private finishDownload(): void {
    if (this.isResetting) this.options.events.onAfterReset()
    this.isResetting = false
    for (const resolve of this.waiting) resolve()
    this.waiting.clear()
  }

  private takeBack({ unit: id, reason }: ServiceMessage & { kind: 'refused' }): void {
    const unit = this.options.replica.unsent.find((each) => each.id === id)
    this.inFlight.clear()
    if (unit) void this.options.disk.keepRefused(unit)
    this.apply([], new Set([id]))
    this.options.events.onError(new Error(`The service refused a write: ${reason}`))
    this.push()
  }

  private reset({ recovers, message }: ServiceMessage & { kind: 'reset' }): void {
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
    this.notes = { ...this.notes, cursor: null, held: {} }
    this.inFlight.clear()
    this.follow()
  }

  private apply(changes: readonly Change[], settled: ReadonlySet<string>, shown: ServiceRecord[] = []): void {
    const { realm, replica, disk } = this.options
    const { commit, confirmed } = replica.receive(changes, settled, this.isWanted)
    void disk.keepNews(shown.concat(confirmed), settled, this.notes, replica)
    // Checking and keeping an order that comes in takes long enough: the screens hear of it in a turn of their own.
    const isNews = this.isFollowing && !settled.size && changes.some(({ record }) => record)
    if (commit.size) realm.announce(commit, isNews ? wait(0) : undefined)
  }

  private dropUnwanted(wanted: Wanted): void {
    this.conditions = new Map(
      this.subscriptions.map(({ type, where }) => [type, matcher({ ...where, _id: { atLeast: wanted[type.name] } })]),
    )
    const { held, conditions: known } = this.notes
    const conditions = Object.fromEntries(
      this.subscriptions.map(({ type, where }) => [type.name, JSON.stringify(where)]),
    )
    const isHeld = ([type, since]: [string, string]) => conditions[type] === known[type] && held[type] <= since
    this.notes = { ...this.notes, conditions, held: Object.fromEntries(Object.entries(wanted).filter(isHeld)) }
    const unwanted = this.types().flatMap((type) =>
      [...this.options.replica.serviceRecords(type)]
        .filter((record) => !this.isWanted(type, record) && !this.options.replica.isUnsent(type, record._id))
        .map(({ _id: id }) => ({ type: type.name, id })),
    )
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
