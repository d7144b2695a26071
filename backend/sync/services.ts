import type { Pool, PoolClient } from 'pg'
import { Editor, type Source } from '../../src/database/engine/editor'
import { matcher, type Range, type Row, type Where } from '../../src/database/engine/query'
import { changesOf } from '../../src/database/engine/replica'
import type { StoredRecord } from '../../src/database/engine/results'
import type { Change } from '../../src/database/engine/sync/protocol'
import { rd, type RecordType } from '../../src/database/schema'
import { newObjectId } from '../../src/database/schema/objectId'
import { conform, type Complaints } from '../../src/database/schema/records'
import { withDrawers } from './drawers'
import { lockCounters, save, transaction } from './records'
import { keyOf, ownerOf, type Scope, type StoredRow } from './tables'

/** Synced records, as the server's own services read them. */
export async function readAsServer<T extends RecordType>(
  pool: Pool,
  restaurantId: string,
  type: T,
  where: Where<T> = {},
): Promise<Row<T>[]> {
  const rows = await select(pool, await scopeOf(pool, restaurantId), type, where)
  return rows.map(({ body }) => body as Row<T>)
}

/** The records of a type that have changed since `mark`, and the mark for the next call. Without a mark only that. */
export async function changedSince<T extends RecordType>(pool: Pool, restaurant_id: string, type: T, mark?: number) {
  const owner = ownerOf(type.name, await scopeOf(pool, restaurant_id))
  const {
    rows: [counter],
  } = await pool.query('select number from sync_counters where owner = $1', [owner])
  const latest = Number(counter?.number ?? 0)
  const { rows } = await pool.query(
    `select body from sync_records
     where owner = $1 and type = $2 and number > $3 and number <= $4 and body is not null order by number`,
    [owner, type.name, mark ?? latest, latest],
  )
  return { records: rows.map(({ body }) => body as Row<T>), mark: latest }
}

/**
 * A write of the server's own services, which reaches the devices like any other. The block runs again as long as it
 * asks for records that weren't loaded yet; only the changes of its last run count.
 */
export const writeAsServer = <Result>(
  pool: Pool,
  restaurantId: string,
  run: (edit: Editor) => Result,
): Promise<Result> => transaction(pool, (client) => writeInside(client, restaurantId, run))

/** The same as a part of a transaction, together with what the server keeps for itself. */
export async function writeInside<Result>(
  client: PoolClient,
  restaurantId: string,
  run: (edit: Editor) => Result,
): Promise<Result> {
  const counters = await lockCounters(client, [ownerOf(rd.name, { restaurant_id: restaurantId, hq_id: '' })])
  return editInside(client, await scopeOf(client, restaurantId), counters, withDrawers(run))
}

/** What a question finds that is asked like one of a device's own records. */
export async function ask<Answer>(
  client: PoolClient,
  scope: Scope,
  question: (records: Source) => Answer,
): Promise<Answer> {
  const loaded = new LoadedRecords(client, scope)
  for (;;) {
    const answer = question(loaded)
    if (await loaded.hadAll()) return answer
  }
}

/** The same inside a transaction that has locked the restaurant's counter already. */
export async function editInside<Result>(
  client: PoolClient,
  scope: Scope,
  counters: Map<string, number>,
  run: (edit: Editor) => Result,
): Promise<Result> {
  const loaded = new LoadedRecords(client, scope)
  for (;;) {
    const { result, changes, error } = attempt(loaded, run)
    if (!(await loaded.hadAll())) continue
    if (error) throw error
    if (!changes.length) return result as Result

    // The group (`hq_id`) of a new restaurant is known only from the record that founds it.
    const founding = changes.find(({ type }) => type === rd.name)?.record as { hq_id?: string } | undefined
    const writer = { restaurant_id: scope.restaurant_id, hq_id: founding?.hq_id ?? scope.hq_id, device: 'server' }
    const others = changes.map(({ type }) => ownerOf(type, writer)).filter((owner) => !counters.has(owner))
    for (const [owner, number] of await lockCounters(client, others)) counters.set(owner, number)
    await save(client, writer, counters, loaded.rows, [{ id: newObjectId(Date.now()), changes }])
    return result as Result
  }
}

function attempt<Result>(
  source: Source,
  run: (edit: Editor) => Result,
): { result?: Result; changes: Change[]; error?: unknown } {
  const edit = new Editor(source)
  try {
    const result = run(edit)
    return { result, changes: changesOf(edit.commit()) }
  } catch (error) {
    return { error, changes: [] }
  } finally {
    edit.close()
  }
}

/**
 * The editor reads without waiting, but the database needs time. So a record that isn't loaded counts as missing at
 * first, is then looked up, and the block runs once more.
 */
class LoadedRecords implements Source {
  readonly rows = new Map<string, StoredRow>()
  private readonly answers = new Map<string, StoredRecord[]>()
  private questions = new Map<string, Question>()

  constructor(
    private readonly client: PoolClient,
    private readonly scope: Scope,
  ) {}

  find(type: RecordType, id: string): StoredRecord | null {
    const row = this.rows.get(keyOf(ownerOf(type.name, this.scope), { type: type.name, id }))
    return (row?.body as StoredRecord | undefined) ?? this.findAll(type, { _id: id })[0] ?? null
  }

  findAll(type: RecordType, where: object): StoredRecord[] {
    const question = type.name + JSON.stringify(where)
    if (!this.answers.has(question)) this.questions.set(question, { type, where })
    return this.answers.get(question) ?? []
  }

  /** False if a record that the last run took for missing exists: then the block has to run again. */
  async hadAll(): Promise<boolean> {
    const questions = [...this.questions]
    this.questions = new Map()
    for (const { type, where } of together(questions.map(([, question]) => question))) {
      for (const row of await select(this.client, this.scope, type, where)) this.rows.set(keyOf(row.owner, row), row)
    }
    for (const [question, { type, where }] of questions) {
      const matches = matcher(where)
      const found = [...this.rows.values()].filter((row) => row.type === type.name && row.body && matches(row.body))
      this.answers.set(
        question,
        found.map(({ body }) => body as StoredRecord),
      )
    }
    return questions.every(([question]) => this.answers.get(question)!.length === 0)
  }
}

interface Question {
  type: RecordType
  where: object
}

/** Joins the lookups by one field, so that a block that asks for a hundred bills costs one query. */
function together(questions: Question[]): Question[] {
  const groups = new Map<string, { type: RecordType; field: string; values: unknown[] }>()
  const others = questions.filter(({ type, where }) => {
    const [[field, value] = [], ...more] = Object.entries(where)
    if (!field || more.length || typeof value !== 'string') return true
    const group = groups.get(`${type.name}/${field}`) ?? { type, field, values: [] }
    groups.set(`${type.name}/${field}`, group)
    group.values.push(value)
    return false
  })
  return [...others, ...[...groups.values()].map(({ type, field, values }) => ({ type, where: { [field]: values } }))]
}

async function scopeOf(db: Pick<Pool, 'query'>, restaurant_id: string): Promise<Scope> {
  const { rows } = await db.query(
    `select body->>'hq_id' as hq_id from sync_records where owner = $1 and type = $2 and body is not null`,
    [ownerOf(rd.name, { restaurant_id, hq_id: '' }), rd.name],
  )
  return { restaurant_id, hq_id: rows[0]?.hq_id ?? '' }
}

/** Records from before a field was declared lack it. */
const asStored: Complaints = { wrong() {}, undeclared() {} }

async function select(db: Pick<Pool, 'query'>, scope: Scope, type: RecordType, where: object): Promise<StoredRow[]> {
  const values: unknown[] = [ownerOf(type.name, scope), type.name]
  const value = (each: unknown) => `$${values.push(each)}`
  const lists = ['(select) as once']
  // The database compares texts, or amounts, to keep the result small. `matcher` then checks the exact condition.
  const conditions = Object.entries(where).flatMap(([field, condition]) => {
    // PostgreSQL refuses a value that no condition uses.
    if (condition === undefined) return []
    const column = field === '_id' ? 'id' : `body->>${value(field)}`
    if (condition === null) return [`${column} is null`]
    if (Array.isArray(condition)) {
      const list = `list${lists.length}`
      const texts = condition.map((each) => (each === null ? null : String(each)))
      lists.push(`unnest(${value([...new Set(texts)])}::text[]) as ${list} (value)`)
      const isNone = texts.includes(null) ? ` or (${list}.value is null and ${column} is null)` : ''
      return [`(${column} = ${list}.value${isNone})`]
    }
    if (typeof condition !== 'object') return [`${column} = ${value(String(condition))}`]
    const { atLeast, below } = condition as Range
    const compared = (sign: string, bound: string | number | undefined) => {
      if (bound === undefined) return []
      return `${typeof bound === 'number' ? `(${column})::float8` : column} ${sign} ${value(bound)}`
    }
    return [compared('>=', atLeast), compared('<', below)].flat()
  })
  // "offset 0" makes it look up one value of a list after another. For a long list together, PostgreSQL would rather read
  // the records of years than its index.
  const { rows } = await db.query(
    `select found.* from ${lists.join(', ')}, lateral (
       select * from sync_records
       where ${['owner = $1', 'type = $2', 'body is not null', ...conditions].join(' and ')} offset 0
     ) as found order by id`,
    values,
  )
  return rows
    .map((row) => ({ ...row, number: Number(row.number), body: conform(type, row.body, asStored) }))
    .filter(({ body }) => matcher(where)(body))
}
