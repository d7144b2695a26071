/*
 * Writes records, units and debts through Disk to a mocked record file, then opens the same path
 * again and compares what a fresh Disk and Replica find there. In most steps a change first goes
 * through `replica.receive`, and what that confirms goes to `disk.keepNews`; units go to
 * `disk.keepUnit` directly. The path is what a later start shares with an earlier one, so every
 * test uses paths of its own. Some tests put a `save` of their own around the file's, to count,
 * hold back or refuse rows.
 */
import fc from 'fast-check'
import { expect, test, vi } from 'vitest'
import { openRecordFile } from '../../platform/recordFiles'
import { collection, embeddedType, list, type RecordType } from '../schema/kinds'
import { strict } from '../schema/records'
import { Disk, forgetRecords, type Notes } from './disk'
import { Replica } from './replica'

// Vitest moves this call above the imports, so Disk and the tests both get the mock.
vi.mock('../../platform/recordFiles')

const dish = embeddedType('dish', { id: 'string' })
const order = collection('order', { table: 'string', dishes: list(dish, 'id') })
/**
 * `held` must name a collection: `keepNews` writes the `types` row only then, and without that row
 * a later start can't tell that the records have an older form.
 */
const notes: Notes = {
  device: 'd',
  cursor: '7',
  isFilled: true,
  held: { order: '' },
  conditions: {},
  clockOffset: 0,
  heardAt: 0,
}

/**
 * Stands for a new start of the page. The earlier Disk is not closed, so only what it has already
 * saved counts.
 */
async function reopen(path: string, schema: RecordType[]) {
  const disk = new Disk(await openRecordFile(path), schema, (error) => {
    throw error
  })
  const kept = await disk.load(strict)
  const replica = new Replica(schema, strict)
  replica.restore(kept.records, kept.units)
  return { disk, replica, notes: kept.notes }
}

const create = (id: number) => ({
  type: 'order',
  id: idOf(id),
  record: { _id: idOf(id), table: `${id}`, dishes: [{ id: 'a' }] },
})
/**
 * Keyed by id, so that a comparison doesn't depend on the order in which a replica lists its
 * records.
 */
const byId = (replica: Replica) => new Map([...replica.all(order)].map((record) => [record._id, record]))
/**
 * Padding makes ids sort as text the way their numbers do: 2 comes before 10.
 */
const idOf = (id: number) => String(id).padStart(24, '0')

test('holds collections, later changes to them and unsent writes, however often it is opened', async () => {
  let { disk, replica } = await reopen('orders', [order])
  const receive = (changes: object[]) => {
    const { confirmed } = replica.receive(changes as never, new Set(), () => true)
    return disk.keepNews(confirmed, [], notes, replica)
  }
  await receive(Array.from({ length: 500 }, (_, index) => create(index)))
  await receive([
    { type: 'order', id: idOf(1) },
    { type: 'order', id: idOf(2), patch: { table: 'moved' } },
    create(900),
  ])
  // Deletes record 3 on this device only. Its row stays on the disk, and the unit has to take it
  // away again at each start.
  const { unit } = replica.edit(
    'u',
    new Map([[order, new Map([[idOf(3), { before: replica.find(order, idOf(3)), after: null }]])]]),
  )!
  await disk.keepUnit(unit, [])
  for (let round = 0; round < 3; round++) {
    // Taken before `replica` is replaced, so each round also checks the 150 records that the round
    // before it added.
    const expected = byId(replica)
    ;({ disk, replica } = await reopen('orders', [order]))
    expect(byId(replica)).toEqual(expected)
    expect(replica.find(order, idOf(2))).toMatchObject({ table: 'moved' })
    expect([idOf(1), idOf(3)].map((id) => replica.find(order, id))).toEqual([null, null])
    expect(replica.unsent).toEqual([unit])
    // Rounds add ids from 1000, 2000 and 3000 on, which never meet each other or record 900.
    await receive(Array.from({ length: 150 }, (_, index) => create(1000 * (round + 1) + index)))
  }
})

test('what changed orders cause to be written is the same however many are held', async () => {
  const written = async (held: number) => {
    const path = `${held} held`
    const file = await openRecordFile(path)
    let records = 0
    // Counts the pieces of each row rather than the rows, since one long row can hold many
    // records. A removed row has no pieces and counts as nothing.
    const save: typeof file.save = (rows, options) => {
      for (const [, pieces] of rows) records += [...(pieces ?? [])].length
      return file.save(rows, options)
    }
    const disk = new Disk({ ...file, save }, [order], vi.fn())
    const replica = new Replica([order], strict)
    const receive = (changes: object[]) =>
      disk.keepNews(replica.receive(changes as never, new Set(), () => true).confirmed, [], notes, replica)
    await receive(Array.from({ length: held }, (_, index) => create(index)))
    // Filling the database is left out of the count; only the thousand single changes below are
    // compared.
    records = 0
    for (let id = held - 1000; id < held; id++)
      await receive([{ type: 'order', id: idOf(id), patch: { table: 'moved' } }])
    // Equal counts would prove little if the changes were not stored, so the last one is read
    // back.
    const kept = (await reopen(path, [order])).replica
    expect(kept.find(order, idOf(held - 1))).toMatchObject({ table: 'moved' })
    return records
  }
  expect(await written(20_000)).toBe(await written(1000))
})

test('holds the same after any number of changes, at whichever of them the page ends', async () => {
  // Ids run from 0 to 519 at most, so steps often overlap and change or remove the same records
  // again.
  const changes = fc.record({ from: fc.nat(400), count: fc.integer({ min: 1, max: 120 }), isGone: fc.boolean() })
  const history = fc.array(fc.record({ changes, reopens: fc.boolean() }), { maxLength: 30 })
  // In the fixed example, ids 5 to 99 arrive, 0 to 4 are reported gone without ever having been
  // here, 99 to 138 arrive with 99 for the second time, and 139 to 195 follow before a reopening.
  const add = (from: number, count: number) => ({ changes: { from, count, isGone: false }, reopens: false })
  // What was never there has rows of its own, and no long row to go with.
  const goneUnseen = [add(5, 95), { changes: { from: 0, count: 5, isGone: true }, reopens: false }, add(99, 40)]
  let run = 0
  await fc.assert(
    fc.asyncProperty(history, async (steps) => {
      // The property runs many times, and rows left by one run would spoil the next.
      const path = `run ${run++}`
      let till = await reopen(path, [order])
      for (const [step, { changes, reopens }] of steps.entries()) {
        // The step's number goes into `table`, so an outdated row that wins over a newer one shows
        // up in the comparison.
        const news = Array.from({ length: changes.count }, (_, index) => {
          const { type, id, record } = create(changes.from + index)
          return changes.isGone ? { type, id } : { type, id, record: { ...record, table: `${step}` } }
        })
        const { confirmed } = till.replica.receive(news, new Set(), () => true)
        await till.disk.keepNews(confirmed, [], notes, till.replica)
        const kept = await reopen(path, [order])
        expect(byId(kept.replica)).toEqual(byId(till.replica))
        // Goes on either with the Disk that has followed all changes in memory or with one that
        // knows only what it loaded.
        if (reopens) till = kept
      }
      // Once everything is gone, no row may remain, not even one that merely says a record is
      // gone.
      const all = [...till.replica.all(order)].map(({ _id: id }) => ({ type: 'order', id }))
      await till.disk.keepNews(till.replica.receive(all, new Set(), () => true).confirmed, [], notes, till.replica)
      const left = (await (await openRecordFile(path)).readAll()).map(([key]) => key)
      expect(left.filter((key) => /^(all|one)/.test(key))).toEqual([])
    }),
    { seed: Number(process.env.SEED ?? 1), examples: [[[...goneUnseen, { ...add(139, 57), reopens: true }]]] },
  )
})

test('a write that can wait is on the disk no later than the next one', async () => {
  const { disk } = await reopen('waiting', [order])
  // This promise never resolves, so the first unit can't cause a save itself. Its row is queued at
  // once, though, and goes with the second unit's save, numbered 1 before 2.
  void disk.keepUnit({ id: 'first', changes: [create(1)] }, [], new Promise(() => {}))
  await disk.keepUnit({ id: 'second', changes: [create(2)] }, [])
  expect((await reopen('waiting', [order])).replica.unsent).toMatchObject([{ id: 'first' }, { id: 'second' }])
})

test('a write is on the disk while news are still being stored, and a page that ends then has it', async () => {
  const file = await openRecordFile('busy')
  // Saves of news never finish here; only urgent ones reach the file. If units waited for news,
  // `keepUnit` below would hang.
  const save: typeof file.save = (rows, options) => (options.urgent ? file.save(rows, options) : new Promise(() => {}))
  const disk = new Disk({ ...file, save }, [order], vi.fn())
  const replica = new Replica([order], strict)
  const { confirmed } = replica.receive([create(1)], new Set(), () => true)
  void disk.keepNews(confirmed, [], notes, replica)
  const change = { type: 'order', id: idOf(1), patch: { table: 'paid' } }
  await disk.keepUnit({ id: 'payment', changes: [change] }, [])

  const next = await reopen('busy', [order])
  // The unit only patches a record whose news were lost, so there is nothing to show until the
  // server sends it again. Then the patch applies on top, giving "paid" instead of "1".
  expect(next.replica.find(order, idOf(1))).toBe(null)
  next.replica.receive([create(1)], new Set(), () => true)
  expect(next.replica.find(order, idOf(1))).toMatchObject({ table: 'paid' })
})

test('what an earlier version left to send and to print is taken over, and gone once it is done', async () => {
  const file = await openRecordFile('updated')
  const unit = { id: 'u', changes: [create(1)] }
  const debt = { id: 'u-0', type: 'order', record: create(1).record, what: {} }
  // This unit's key ends with its number and lacks the id that `keepUnit` now appends. Loading
  // takes 7 as the last number, so "later" becomes 8 and stays behind "u".
  const rows = { notes, types: [order], 'unit/0000000007': unit, 'debt/u-0': debt }
  await file.save(
    Object.entries(rows).map(([key, value]) => [key, [JSON.stringify(value)]]),
    { urgent: false },
  )
  const left = async () => {
    const { units, debts } = await new Disk(await openRecordFile('updated'), [order], vi.fn()).load(strict)
    return [...units, ...debts].map(({ id }) => id)
  }
  const { disk, replica } = await reopen('updated', [order])
  await disk.keepUnit({ id: 'later', changes: [create(2)] }, [])
  expect(await left()).toEqual(['u', 'later', 'u-0'])
  disk.strikeOff(debt)
  // Names "u" as settled in the same save as the news. Loading skips it from then on, even while
  // its own row is still there.
  await disk.keepNews([], ['u'], notes, replica)
  expect(await left()).toEqual(['later'])
  // This save can take the row of "u" along, after which the settled list may stop naming it. The
  // unit must not come back in between.
  await disk.keepUnit({ id: 'last', changes: [create(3)] }, [])
  await disk.keepNews([], [], notes, replica)
  expect(await left()).toEqual(['later', 'last'])
})

test('a device that forgets its records keeps its name and its unsent writes', async () => {
  const { disk, replica } = await reopen('removed', [order])
  const { confirmed } = replica.receive(
    Array.from({ length: 300 }, (_, index) => create(index)),
    new Set(),
    () => true,
  )
  await disk.keepNews(confirmed, [], notes, replica)
  await disk.keepNews(confirmed.slice(0, 1), [], notes, replica)
  await disk.keepUnit({ id: 'sent', changes: [create(901)] }, [])
  await disk.keepNews([], ['sent'], notes, replica)
  await disk.keepUnit({ id: 'u', changes: [create(900)] }, [])
  await disk.keepUnit({ id: 'sent later', changes: [create(902)] }, [])
  // No unit is written after this, so the row of "sent later" may still lie there with only the
  // settled list against it. `forgetRecords` has to heed that list.
  await disk.keepNews([], ['sent later'], notes, replica)
  const file = await openRecordFile('removed')
  await forgetRecords(file)
  expect((await file.readAll()).filter(([key]) => key.startsWith('unit/'))).toHaveLength(1)
  const left = await reopen('removed', [order])
  // The units went to the disk without passing through this replica, so record 900 can only come
  // from the unit "u".
  expect([...left.replica.all(order)]).toEqual([create(900).record])
  expect(left.notes).toMatchObject({ device: 'd', cursor: null, isFilled: false })
})

test('gives records of an older form the new fields, and has everything fetched once more', async () => {
  const old = await reopen('old', [order])
  const { confirmed } = old.replica.receive([create(1)], new Set(), () => true)
  await old.disk.keepNews(confirmed, [], notes, old.replica)
  const newer = collection('order', {
    ...order.fields,
    pax: 'int',
    dishes: list(embeddedType('dish', { id: 'string', note: 'string' }), 'id'),
  })
  // The page may end before everything has come.
  for (let start = 0; start < 2; start++) {
    // The second start must still see the older form: `held` is empty in the notes stored below,
    // so `keepNews` doesn't write the new `types` row yet.
    const { disk, replica, notes: kept } = await reopen('old', [newer])
    expect(replica.find(newer, idOf(1))).toEqual({
      _id: idOf(1),
      table: '1',
      pax: null,
      dishes: [{ id: 'a', note: null }],
    })
    // The cursor stays at "7"; only `held` is emptied, which has the collections fetched anew.
    expect(kept).toEqual({ ...notes, held: {} })
    await disk.keepNews([], [], kept!, replica)
  }
})

test('makes good what a full disk had refused, so that records and their cursor belong together', async () => {
  const file = await openRecordFile('full')
  const refusals = vi.fn()
  let isFull = false
  const disk = new Disk(
    {
      ...file,
      save: async (...given) => {
        if (isFull) throw new Error('The disk is full')
        return file.save(...given)
      },
    },
    [order],
    refusals,
  )
  const replica = new Replica([order], strict)
  const receive = (changes: object[]) =>
    disk.keepNews(replica.receive(changes as never, new Set(), () => true).confirmed, [], notes, replica)

  await receive([create(0)])
  isFull = true
  // Both calls resolve although the disk refuses them, and the replica is now 301 records ahead of
  // it.
  await Promise.all([receive([create(1)]), receive(Array.from({ length: 300 }, (_, index) => create(100 + index)))])
  expect(refusals).toHaveBeenCalled()
  isFull = false
  // Saving record 2 must bring the refused rows along. Otherwise the notes would vouch for records
  // that the disk lacks.
  await receive([create(2)])
  const { replica: kept } = await reopen('full', [order])
  expect(byId(kept)).toEqual(byId(replica))
})
