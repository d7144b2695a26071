/*
 * Checks slips, reports and drawer totals against one small shift: a float of 100, cash-ins of
 * 200.10 and 49.90, a cash-out of 30 and 310 counted at closing. All tests but the last go through
 * `generateCashierReportData`, with `report` and `slipOf` filling in its long argument list; the
 * last calls `getCashInfo` directly. They share `house`, `journal` and `bills`, so a changed
 * amount there shifts the expected figures of several tests.
 */
import { describe, expect, test } from 'vitest'
import { minutes, restaurantWith, textOf } from '../fixtures'
import type { SlipRestaurant } from '../printSettings'
import type { CashierReportFigures } from './cashierReport'
import { getCashInfo } from './cashInfo'
import { generateCashierReportData } from './cashSlips'

const house = restaurantWith({})
/**
 * `at` is in minutes from the opening of the cashier, so -1 falls just before the shift.
 */
const entry = (type: string, amount: number | null, at = 0, more = {}) => {
  return { type, amount, created_at: minutes(at), restaurant_id: house.id, staff_name: 'Siti', ...more }
}
const opened = entry('open-cashier', 100)
const closed = entry('close-cashier', 310, 600)
/**
 * The 99 dates from a minute before the opening and must stay out: 200.1 + 49.9 makes a total
 * cash-in of 250.
 */
const journal = [
  opened,
  entry('cash-in', 200.1, 5),
  entry('cash-in', 49.9, 6),
  entry('cash-out', 30, 7),
  entry('cash-in', 99, -1),
]
const cash = (amount: number, more = {}) => ({
  payments: [{ status: 1, payment_method: 'Cash', amount, ...more }],
})
/**
 * Of these, 150 + 50 = 200 are cash sales. The payment with status 2 and the one by Visa are there
 * to be left out.
 */
const bills = [
  cash(150),
  cash(50, { counter_name: 'Front' }),
  cash(7, { status: 2 }),
  cash(7, { payment_method: 'Visa' }),
]

interface Report {
  at?: SlipRestaurant | null
  orders?: object[]
  open?: (typeof opened)[]
  drawer?: object
  country?: string
  language?: string
  convert?: boolean
  /**
   * 12 is the position of `storedReports` in the argument list; a parameter added before it moves
   * this.
   */
  stored?: Parameters<typeof generateCashierReportData>[12]
  staff?: { user_name?: string } | null
  device?: string
  newFormat?: number
}
/**
 * A `null` for `at` gets through, as a default replaces just `undefined`. Options left out arrive
 * as `undefined` and so take the function's own defaults. One empty order is there from the start
 * because without orders the cash sales are 0.
 */
function report({ at = house, orders = [{}], open = [opened], drawer = { counter_name: '' }, ...more }: Report = {}) {
  return generateCashierReportData(
    at,
    more.newFormat,
    orders,
    bills,
    open,
    [closed],
    [drawer],
    journal,
    'report',
    more.country,
    more.language,
    more.convert,
    more.stored,
    more.staff,
    more.device,
    minutes(601),
  )
}
const figures = (more: Report = {}) => report({ convert: false, ...more }) as CashierReportFigures

describe('the report of a shift', () => {
  test('tells what the drawer should hold and what it holds', () => {
    // The drawer should hold 250 - 30 + 100 = 320, and 310 counted leaves -10. The closing time is
    // 05:01, from the `now` of minute 601, not 05:00 from the closing entry. Siti closed the
    // cashier, Aida approved.
    expect(figures({ staff: { user_name: 'Aida' } })).toEqual({
      date: '06/03/2024',
      time: '05:01 AM',
      open_cashier_date_time: '05/03/2024 07:00 PM',
      close_cashier_date_time: '06/03/2024 05:01 AM',
      cashier_open_date: '05/03/2024',
      cashier_open_time: '07:00 PM',
      opening_cash_float: '100.00',
      total_cash_in: '250.00',
      cash_in_sales: '200.00',
      cash_in_others: '50.00',
      total_cash_out: '30.00',
      net_cash_balance: '220.00',
      expected_cash_in_drawer: '320.00',
      actual_cash_in_drawer: '310.00',
      excess_short_cash: '-10.00',
      staff_name: 'Siti',
      close_cashier: 'APPROVED BY AIDA',
      printerName: '10.0.0.1:9100',
    })
  })

  test('counts only the cash of its billing counter where there are several', () => {
    const at = restaurantWith({}, { global: { multiple_cashier: 1 } })
    const front = { cash_in_sales: '50.00', counter_name: 'Front' }
    const drawer = { counter_name: 'Front' }
    expect(figures({ at, drawer, device: 'till-2' })).toMatchObject(front)
    // Its last shift ends after the restaurant has given its counters up.
    expect(figures({ drawer, device: 'till-2' })).toMatchObject(front)
    // Without orders the bills aren't looked at, so the whole 250 becomes other cash.
    expect(figures({ orders: [] })).toMatchObject({ cash_in_sales: '0.00', cash_in_others: '250.00' })
  })

  test('prints as a slip', () => {
    // The language given here reaches the approval text; the row labels follow the restaurant's
    // print language and stay English.
    const [record] = [report({ language: 'id-ID', staff: null })].flat()
    expect(record).toMatchObject({ type: 'cash-in', pr_width: '72' })
    expect(textOf(record).split('\n')).toEqual([
      'to 10.0.0.1:9100',
      '---',
      'CASHIER REPORT <sbc>',
      '---',
      'DATE: 06/03/2024',
      'TIME: 05:01 AM',
      'STAFF NAME: SITI',
      '---',
      'OPENING CASH FLOAT: RM 100.00',
      'TOTAL CASH IN: RM 250.00',
      'CASH IN SALES: RM 200.00',
      'CASH IN OTHERS: RM 50.00',
      'TOTAL CASH OUT: RM 30.00',
      'NET CASH BALANCE: RM 220.00',
      'EXPECTED CASH IN DRAWER: RM 320.00',
      'ACTUAL CASH IN DRAWER: RM 310.00',
      'EXCESS/SHORT: RM -10.00',
      'CLOSE CASHIER: DISETUJUI OLEH STAFF',
      '---',
    ])
  })

  test('prints again from a stored report, with the notes and coins that were counted', () => {
    const stored = {
      date: '2024-03-05',
      close_cashier_epoch: minutes(600),
      open_cashier_date_time: 'opened',
      close_cashier_date_time: 'closed',
      total_cash_in: '1500000',
      cash_in_sales: null,
      cash_count_enabled: 1,
      denominations: [{ value: '50', count: 3 }],
    }
    // The country decides how the amount is written and the restaurant its currency, hence RM
    // before 1.500.000. The sales are `null` and get no row.
    const at = restaurantWith({}, { global: { force_close_cash_mgt: 1 } })
    const text = textOf([report({ at, stored: [stored], country: 'ID' })].flat()[0])
    expect(text).toContain('---\nOPENING SHIFT: opened\nCLOSING SHIFT: closed\n---')
    expect(text).toContain('TOTAL CASH IN: RM 1.500.000')
    expect(text).not.toContain('CASH IN SALES')
    expect(text.endsWith('CASH COUNTING <sbc>\n---\nRM 50: 3\n---')).toBe(true)
  })

  test('is refused while something is missing', () => {
    // No restaurant, no opening entry, and a drawer that is still open: each makes the report
    // throw, which comes out as an empty record.
    const incomplete: Report[] = [{ at: null }, { open: [] }, { drawer: { active_epoch: 5 } }]
    expect(incomplete.map(report)).toEqual([{}, {}, {}])
  })
})

describe('the slip of a cash entry', () => {
  const slipOf = (item: ReturnType<typeof entry>, at = house, newFormat = 1) =>
    [generateCashierReportData(at, newFormat, [], [], [], [], [{}], [item])].flat()

  test('has room to sign', () => {
    const at = restaurantWith({ print_bahasa: 1, slip_font: { cash_in_out: 'm' } })
    expect(textOf(slipOf(entry('cash-out', 12.5, 9, { reason: 'Ice' }), at)[0]).split('\n')).toEqual([
      'to 10.0.0.1:9100',
      '---',
      'TUNAI-KELUAR <mbc>',
      '---',
      'TANGGAL: 2024-03-05 <mnl>',
      'WAKTU: 07:09 PM <mnl>',
      'NAMA STAF: SITI <mnl>',
      'JUMLAH: RM 12.50 <mnl>',
      'ALASAN: ICE <mnl>',
      '---',
      'TERTANDA OLEH <mnc>',
      '---',
      '',
      '',
      '',
      '---',
    ])
    expect(textOf(slipOf(entry('drawer-kick', null))[0])).toContain('DRAWER KICK <sbc>')
    expect(textOf(slipOf(entry('drawer-kick', null))[0])).not.toContain('AMOUNT')
  })

  test('is one plain record in the old format', () => {
    const slip = {
      counterName: 'cash-out',
      name: 'Siti',
      type: 'cash-in',
      amount: '12.50',
      date: '2024-03-05',
      time: '07:00 PM',
    }
    expect(slipOf(entry('cash-out', 12.5), house, 0)).toMatchObject([slip])
    expect(slipOf(entry('cash-out', 12.5), restaurantWith({ cash_mgt_format_override: 1 }))).toMatchObject([slip])
    expect(generateCashierReportData(house)).toEqual([])
  })
})

test('totals a drawer since its cashier was opened', () => {
  // A start of 0 falls back to the drawer's `active_epoch`. The 9 of the other restaurant is left
  // out, and the drawer kick without an amount adds 0 to a total of its own.
  const info = getCashInfo(
    house,
    0,
    [{ active_epoch: minutes(0) }],
    [...journal, entry('drawer-kick', null), entry('cash-in', 9, 1, { restaurant_id: 'other' })],
  )
  expect(info).toMatchObject({
    'cash-in-drawer': 320,
    'cash-in-drawer_text': '320.00',
    'total-cash-in': 250,
    'total-drawer-kick': 0,
  })
  // With neither a start nor a drawer there is no moment to count from, so no entry counts.
  expect(getCashInfo(house, 0, [], journal)).toMatchObject({ 'cash-in-drawer': 0, 'total-open-cashier': 0 })
})
