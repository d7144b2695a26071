import { now } from '../../common/clock'
import { log } from '../../common/log'
import { reportFailure } from '../../platform/reportFailure'
import type { RecordType } from '../schema/kinds'
import { newObjectId } from '../schema/objectId'
import { strict, type Complaints } from '../schema/records'
import type { Debt, Payer } from './debt'
import { Editor, type Commit } from './editor'
import type { Query, Row } from './query'
import { followedBy, Replica } from './replica'
import { ResultList, type Changes, type RecordChange, type ResultListener } from './results'
import type { Subscription } from './subscription'
import type { Unit } from './sync/protocol'

export type RecordListener<T extends RecordType> = (
  record: Row<T> | null,
  changes: { deleted: boolean; changedFields: string[] },
) => void

/** The records that match a query: as they are now, or followed with a listener. */
export interface Results<T extends RecordType> {
  readonly records: readonly Row<T>[]
  /** Called once with the content and no changes, then after every commit that touches it. Returns its removal. */
  addListener(listener: ResultListener<T>): () => void
}

interface Watch {
  readonly type: RecordType
  /** Called during the commit; the function that it returns tells the listener later. */
  notice(changes: Map<string, RecordChange>): (() => void) | null
  removed?: boolean
}

/** A commit of which listeners hear together with others. */
interface Step {
  commit: Commit
  kept: Promise<void>
}

interface Notice {
  watch: Watch
  notice: () => void
}

export interface WriteOptions {
  /**
   * For a write that the screen shows by itself, such as a dish in the cart: it goes to disk and server only after the
   * next frame is drawn.
   */
  canWait?: boolean
}

/** What stands behind an open database: the disk and the server. */
export interface Backing {
  /** Stores a write and what it owes, so that both survive the end of the page. Listeners are told after that. */
  keep(unit: Unit | null, debts: readonly Debt[], options: WriteOptions): Promise<void>
  strikeOff(debt: Debt): void
  /** Whether the device hears the server. A server that is back may have lost what it had been sent. */
  isInTouch(): boolean
  subscribe(subscriptions: readonly Subscription[]): Promise<void>
  close(): void
}

const inMemory: Backing = {
  keep: async () => {},
  strikeOff() {},
  isInTouch: () => true,
  subscribe: async () => {},
  close() {},
}

/** The open database. Records are frozen and shared: a changed record is a new object, an unchanged one never is. */
export class Realm {
  isClosed = false
  isInTransaction = false
  private readonly watches = new Set<Watch>()
  private notices: Promise<void> = Promise.resolve()
  private steps: Step[] | null = null
  private pay: Payer | null = null
  private readonly inPayment = new Set<Debt>()

  constructor(
    readonly path: string,
    schema: readonly RecordType[],
    private readonly replica = new Replica(schema, tolerant),
    private readonly backing: Backing = inMemory,
    /** What earlier runs have left open; later, what nobody has taken up yet. */
    private readonly debts: Debt[] = [],
  ) {}

  objects<T extends RecordType>(type: T, query: Query<T> = {}): Results<T> {
    const list = () => new ResultList(query as unknown as Query<RecordType>, this.open().all(type))
    return {
      get records() {
        return list().records as readonly Row<T>[]
      },
      addListener: (listener) => this.watchResult(type, list(), listener as unknown as ResultListener<RecordType>),
    }
  }

  objectForPrimaryKey<T extends RecordType>(type: T, id: string): Row<T> | null {
    return this.open().find(type, id) as Row<T> | null
  }

  /** Whether the record was made on this device and the server may still refuse it. */
  isUnconfirmed(type: RecordType, id: string): boolean {
    return this.replica.isUnconfirmed(type, id)
  }

  /** Whether the record has changes that the server may not have. */
  isUnsent(type: RecordType, id: string): boolean {
    return this.replica.isUnsent(type, id)
  }

  /** Whether the server has all that was written on this device. */
  get isSent(): boolean {
    return this.replica.unsent.length === 0 && this.backing.isInTouch()
  }

  /** What writes owe and nobody has done yet. */
  get owes(): readonly Debt[] {
    return [...this.debts, ...this.inPayment]
  }

  /** Notes that staff were asked to see to what is owed by now. */
  leaveDebtsToStaff(): void {
    for (const debt of this.owes) debt.isLeftToStaff = true
    if (this.owes.length) void this.backing.keep(null, this.owes, {})
  }

  /** Runs a block that changes records through its editor. All its changes count together; if it throws, none does. */
  write<R>(block: (edit: Editor) => R, options: WriteOptions = {}): R {
    if (this.isInTransaction) throw new Error('A write is open already')
    const edit = new Editor(this.open(), exact)
    this.isInTransaction = true
    try {
      const result = block(edit)
      const unitId = newObjectId(now())
      const written = this.replica.edit(unitId, edit.commit())
      const debts = edit.owed.flatMap(({ type, id, what }, place) => {
        const record = this.replica.find(type, id)
        return record ? [{ id: `${unitId}-${place}`, type: type.name, record, what }] : []
      })
      if (written || debts.length) {
        this.announce(written?.commit ?? new Map(), this.backing.keep(written?.unit ?? null, debts, options))
      }
      if (debts.length) void this.announced().then(() => this.settle(debts))
      return result
    } finally {
      this.isInTransaction = false
      edit.close()
    }
  }

  /**
   * Hands over what writes owe: first what earlier runs have left open, then each new debt once its write is safe and
   * listeners have heard of it. Returns the end of it.
   */
  payDebts(pay: Payer): () => void {
    this.pay = pay
    void this.announced().then(() => this.settle(this.debts.splice(0)))
    return () => void (this.pay = null)
  }

  /** Called after every commit that changed or deleted the record. Returns its removal. */
  addRecordListener<T extends RecordType>(type: T, id: string, listener: RecordListener<T>): () => void {
    return this.watch({
      type,
      notice(changes) {
        const change = changes.get(id)
        if (!change) return null
        const { before, after } = change as { before: Fields | null; after: Fields | null }
        const changedFields = after ? Object.keys(after).filter((field) => after[field] !== before?.[field]) : []
        return () => listener(after as Row<T> | null, { deleted: !after, changedFields })
      },
    })
  }

  /**
   * Tells which records the device needs. Resolves when all of them have been here once, from the second start on at
   * once.
   */
  subscribe(subscriptions: readonly Subscription[]): Promise<void> {
    return this.backing.subscribe(subscriptions)
  }

  /** Resolves when all writes so far are on the disk and their listeners have been told. */
  announced(): Promise<void> {
    return this.notices
  }

  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    this.watches.clear()
    this.backing.close()
  }

  /**
   * Tells the listeners about a commit as soon as `kept` has resolved: all in one go, so that nobody else acts on half of
   * it.
   */
  announce(commit: Commit, kept: Promise<void> = Promise.resolve()): void {
    if (this.steps) return void this.steps.push({ commit, kept })
    const notices = [...this.watches].flatMap((watch): Notice[] => {
      const changes = commit.get(watch.type)
      const notice = changes && watch.notice(changes)
      return notice ? [{ watch, notice }] : []
    })
    this.notices = this.notices.then(() => kept)
    this.tell(notices)
  }

  /** Tells the listeners of all that `work` commits at once: nobody sees its first steps without the last. */
  asOne(work: () => void): void {
    const steps: Step[] = (this.steps = [])
    try {
      work()
    } finally {
      this.steps = null
    }
    if (!steps.length) return
    const kept = Promise.all(steps.map((step) => step.kept)).then(() => {})
    this.announce(steps.map(({ commit }) => commit).reduce(followedBy), kept)
  }

  private settle(debts: readonly Debt[]): void {
    const { pay } = this
    if (!pay) return void this.debts.push(...debts)
    for (const debt of debts) {
      this.inPayment.add(debt)
      pay(debt).then(
        () => {
          this.inPayment.delete(debt)
          if (!this.isClosed) this.backing.strikeOff(debt)
        },
        (error: unknown) => reportFailure('What a write owes was not done', error),
      )
    }
  }

  private watchResult(type: RecordType, list: ResultList, listener: ResultListener<RecordType>): () => void {
    const notice = (changes: Changes) => {
      const records = list.records as readonly Row<RecordType>[]
      return () => listener(records, changes)
    }
    const watch: Watch = {
      type,
      notice(commit) {
        const changes = list.update(commit.values())
        return changes && notice(changes)
      },
    }
    const remove = this.watch(watch)
    this.tell([{ watch, notice: notice({ insertions: [], deletions: [], modifications: [] }) }])
    return remove
  }

  private watch(watch: Watch): () => void {
    this.watches.add(watch)
    return () => {
      watch.removed = true
      this.watches.delete(watch)
    }
  }

  /** Listeners run in a later microtask, never inside the write that they are told about. */
  private tell(notices: readonly Notice[]): void {
    this.notices = this.notices.then(() => {
      for (const { watch, notice } of notices) {
        if (watch.removed || this.isClosed) continue
        try {
          notice()
        } catch (error) {
          reportFailure(`A listener of ${watch.type.name} failed`, error)
        }
      }
    })
  }

  private open(): Replica {
    if (this.isClosed) throw new Error('The database is closed')
    return this.replica
  }
}

type Fields = { [field: string]: unknown }

const told = new Set<string>()

function tellOnce(message: string): void {
  if (!told.has(message)) log(message)
  told.add(message)
}

/** For the app's own writes. */
const exact: Complaints = { ...strict, undeclared: tellOnce }

/** For records that arrive: one wrong field must not stop the device. */
export const tolerant: Complaints = { wrong: tellOnce, undeclared: tellOnce }
