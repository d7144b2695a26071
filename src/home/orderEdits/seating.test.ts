/*
 * Runs both seating writes on the counter fixture's database, then checks the order itself, the
 * prints owed and the toasts shown.
 */
import { expect, test, vi } from 'vitest'
import { openCounter, settled } from '../../database/jobs/counter.fixture'
import { order_detail } from '../../database/schema'
import { showToast } from '../../platform/toast'
import { moveToTable, setGuestCount } from './seating'

vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')

// Status 2 takes both changes: table 12 and 5 guests, no toast. Statuses 4 and 6 keep table 7 and
// 2 guests, with two toasts, one for each refused write.
test.each([
  [2, '12', 5, []],
  [4, '7', 2, ['#1-3: Order Completed', '#1-3: Order Completed']],
  [6, '7', 2, ['#1-3: Order Cancelled', '#1-3: Order Cancelled']],
])(
  'guests of an order in status %i move from table 7 to 12: %s, %i of them',
  async (order_status, table_no, pax, told) => {
    vi.clearAllMocks()
    const { realm, owedPrints } = openCounter()
    const id = realm.write(
      (edit) => edit.create(order_detail, { order_seq: '1-3', order_status, table_no: '7', pax: 2 })._id,
    )
    const order = () => realm.objectForPrimaryKey(order_detail, id)!
    moveToTable(realm, order(), { table_id: 'far', table_no: '12', floor_id: 'g', floor_name: 'Garden' }, 'Priya')
    setGuestCount(realm, order(), 5)
    expect(order()).toMatchObject({ table_no, pax })
    await settled()
    // A move that went through owes one print, under the name of who made it; the guest count owes
    // none.
    expect(owedPrints.map(({ staffName }) => staffName)).toEqual(told.length ? [] : ['Priya'])
    expect(vi.mocked(showToast).mock.calls.flat()).toEqual(told)
  },
)
