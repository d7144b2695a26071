/*
 * Exercises a realm in memory: without a backing, every write counts as kept at once and no server
 * takes part. Tests change records through the editor of a write block, then read them back by id,
 * by query or through listeners. Each test starts with an empty realm. Listeners run in later
 * microtasks, so a test awaits `turn` before it looks at what they heard.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { collection, embedded, embeddedType, list, total } from '../schema/kinds'
import { newRecord } from '../schema/records'
import { matcher } from './query'
import { Realm } from './realm'

const dish = embeddedType('dish', { id: 'string', name: 'string', status: 'int' })
const place = embeddedType('place', { floor: 'string', table: 'string' })
const order = collection('order', {
  dishes: list(dish, 'id'),
  notes: list('string'),
  place: embedded(place),
  status: 'int',
  total: 'double',
  served: total('int'),
  opened: 'date',
})

let realm: Realm
beforeEach(() => {
  realm = new Realm('test', [order])
})

/**
 * The id is read inside the block, because the draft is unusable once the block has ended.
 */
const create = (input: Parameters<typeof newRecord<typeof order>>[1]) =>
  realm.write((edit) => edit.create(order, input)._id)
/**
 * A timer fires after the queued microtasks have run, including the chain of promises that
 * listeners are told through.
 */
const turn = () => new Promise((done) => setTimeout(done))

describe('writes', () => {
  test('change records along the edited path and share the rest', () => {
    const id = create({
      dishes: [
        { id: 'a', name: 'Satay' },
        { id: 'b', name: 'Laksa' },
      ],
      place: { table: '7' },
    })
    const other = create({ status: 1 })
    const before = realm.objectForPrimaryKey(order, id)!
    const untouched = realm.objectForPrimaryKey(order, other)
    realm.write((edit) => {
      edit.objectForPrimaryKey(order, id)!.dishes[1].status = 3
      // Assigns the value that is there already. The commit must see no change and keep the very
      // same object, or listeners would hear of nothing.
      edit.objectForPrimaryKey(order, other)!.status = 1
    })
    const after = realm.objectForPrimaryKey(order, id)!
    expect(after.dishes[1]).toEqual({ id: 'b', name: 'Laksa', status: 3 })
    expect(before.dishes[1].status).toBe(null)
    expect(after.dishes[0]).toBe(before.dishes[0])
    expect(after.place).toBe(before.place)
    expect(realm.objectForPrimaryKey(order, other)).toBe(untouched)
    // Stored records are frozen, and an assignment to a frozen object throws in strict code such
    // as a module.
    expect(() => (after.dishes[0].name = 'x')).toThrow()
  })

  test('hold every declared field, and copy between records', () => {
    const id = create({ dishes: [{ id: 'a' }] })
    const copy = realm.write((edit) => {
      const from = edit.objectForPrimaryKey(order, id)!
      const to = edit.create(order, {})
      // The dish is renamed before it is copied, and the copy has to show the new name although
      // both records are still drafts.
      from.dishes[0].name = 'Rendang'
      to.dishes = from.dishes.filter((each) => each.name)
      to.place = newRecord(place, { floor: '1' })
      return to._id
    })
    expect(realm.objectForPrimaryKey(order, copy)).toEqual({
      _id: copy,
      dishes: [{ id: 'a', name: 'Rendang', status: null }],
      notes: [],
      place: { floor: '1', table: null },
      status: null,
      total: null,
      served: null,
      opened: null,
    })
  })

  test.each([
    ['a fraction for a whole number', { status: 1.5 }],
    ['a text for a number', { total: '' }],
    ['something that is no number', { total: NaN }],
    ['a number for a text', { place: { floor: 1 } }],
    ['a wrong date', { opened: 'yesterday' }],
    ['a record for a list', { notes: {} }],
  ])('refuse %s and undo the whole block', (_, input) => {
    const id = create({ status: 1 })
    const write = () =>
      realm.write((edit) => {
        // A valid change goes first, so that the test can tell an undone block from one that
        // stopped halfway. The values are checked at the commit, after the block has returned.
        edit.objectForPrimaryKey(order, id)!.status = 2
        Object.assign(edit.objectForPrimaryKey(order, id)!, input)
      })
    expect(write).toThrow(TypeError)
    expect(realm.objectForPrimaryKey(order, id)!.status).toBe(1)
    expect(realm.isInTransaction).toBe(false)
  })

  test('are never nested, keep ids apart and end with their drafts', () => {
    const id = create({})
    expect(() => realm.write(() => realm.write(() => {}))).toThrow('open already')
    expect(() => create({ _id: id })).toThrow('there already')
    // Lets a draft out of its block on purpose: `close` finishes it, so even reading a field
    // throws afterwards.
    const escaped = realm.write((edit) => edit.objectForPrimaryKey(order, id)!)
    expect(() => escaped.status).toThrow()
  })
})

describe('reads', () => {
  test('filter, and sort stably with nulls lowest', () => {
    // The totals number the records in the order of creation. By status that gives null (1), 1
    // (2), then the two 2s (0 and 3). Descending turns the statuses round but leaves equal ones in
    // the order of their ids: 0, 3, 2, 1.
    const ids = [2, null, 1, 2].map((status, index) => create({ status, total: index, notes: ['x'] }))
    const totals = (query: object) => realm.objects(order, query).records.map((each) => each.total)
    expect(totals({ sort: 'status' })).toEqual([1, 2, 0, 3])
    expect(totals({ sort: 'status', descending: true })).toEqual([0, 3, 2, 1])
    expect(totals({ where: { status: [1, 2], _id: { atLeast: ids[2] } } })).toEqual([2, 3])
    expect(totals({ where: { status: null } })).toEqual([1])
  })
})

describe('listeners', () => {
  test('hear the content first, then each commit with what it did to their result', async () => {
    const [a, b] = [create({ status: 1, total: 1 }), create({ status: 1, total: 2 })]
    const heard = vi.fn()
    const result = realm.objects(order, { where: { status: 1 }, sort: 'total' })
    result.addListener((records, changes) =>
      heard(
        records.map((each) => each._id),
        changes,
      ),
    )
    expect(heard).not.toHaveBeenCalled()
    await turn()
    expect(heard).toHaveBeenLastCalledWith([a, b], { insertions: [], deletions: [], modifications: [] })

    // Moves `a` from the first place to the second. Modifications and insertions give places in
    // the new list, hence 1; the later deletion of `b` gives its place in the old one.
    realm.write((edit) => (edit.objectForPrimaryKey(order, a)!.total = 5))
    const c = create({ status: 1, total: 0 })
    // Doesn't match the query, so the listener hears three commits, not four.
    create({ status: 9 })
    realm.write((edit) => edit.delete(order, b))
    await turn()
    expect(heard.mock.calls.slice(1)).toEqual([
      [[b, a], { insertions: [], deletions: [], modifications: [1] }],
      [[c, b, a], { insertions: [0], deletions: [], modifications: [] }],
      [[c, a], { insertions: [], deletions: [1], modifications: [] }],
    ])
  })

  test('are called in the order of registration and can go during their own call', async () => {
    const id = create({})
    const heard: string[] = []
    const removeFirst = realm.objects(order).addListener(() => {
      heard.push('first')
      // Runs during the first call, when notices of both writes are already queued for this
      // listener. They are skipped because its watch is marked as removed.
      removeFirst()
    })
    realm.addRecordListener(order, id, (_, { deleted, changedFields }) =>
      heard.push(`record ${deleted} ${changedFields}`),
    )
    realm.objects(order).addListener(() => heard.push('last'))
    realm.write((edit) => (edit.objectForPrimaryKey(order, id)!.status = 4))
    realm.write((edit) => edit.delete(order, id))
    await turn()
    // The record listener gets no opening call. A deletion has no changed fields, which leaves the
    // space at the end of its text.
    expect(heard).toEqual(['first', 'last', 'record false status', 'last', 'record true ', 'last'])
  })
})

test('a field that a stored record lacks, because it was declared later, counts as null', () => {
  const former = { _id: 'former' }
  for (const status of [null, [null, 1]]) expect(matcher({ status })(former)).toBe(true)
  // Null lies in no range, not even one without a lower bound.
  for (const status of [1, [1], { below: '9' }]) expect(matcher({ status })(former)).toBe(false)
})
