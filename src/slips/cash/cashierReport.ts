/*
 * Works out what a cashier shift took in, what the drawer should hold and how far the counted cash
 * is off. `cashierReport` computes this from the entries and bills of a shift, `viewCashierReport`
 * reads it back from a stored report, and both give the same kind of record. `reportToStore` goes
 * the other way, from the displayed texts to plain decimals. `reportAmounts` ties them together:
 * it names the amounts to format, to store and, in the layout, to print. Without a restaurant,
 * both ways of getting the figures throw an error with a localised message.
 */
import { isDrawerOpen, isReceived } from '../../common/orderStatus'
import { isMultipleCashierEnabled } from '../../common/restaurantSettings'
import { convertToDecimal } from '../../common/typedAmount'
import type { cash_report, CashReport, InputOf } from '../../database/schema'
import { amountText } from '../amounts'
import type { SlipRestaurant } from '../printSettings'
import type { SlipBill, SlipStaff } from '../slipInputs'
import { localize } from '../texts/localize'
import { wallClock } from '../texts/wallClock'
import { getCashInfo, type CashEntryRecord, type DrawerRecord } from './cashInfo'

export type StoredReport = InputOf<typeof cash_report>

/** The amounts of a shift, in the order in which the report lists them. */
export const reportAmounts = [
  'opening_cash_float',
  'total_cash_in',
  'cash_in_sales',
  'cash_in_others',
  'total_cash_out',
  'net_cash_balance',
  'expected_cash_in_drawer',
  'actual_cash_in_drawer',
  'excess_short_cash',
] as const

/** The figures of a closed cashier shift; amounts are texts in the country's form, and one that isn't known is missing. */
export interface CashierReportFigures extends Partial<Record<ReportAmount, string>> {
  /**
   * Day first, as in 06/03/2024, for a shift just closed; a stored report gives its own text,
   * which `reportToStore` writes year first.
   */
  date: string
  time: string
  open_cashier_date_time: string
  close_cashier_date_time: string
  /** Only of a shift that was just closed. */
  cashier_open_date?: string
  cashier_open_time?: string
  staff_name: string
  /** Who approved the report. */
  close_cashier: string
  printerName: string
  /** The billing counter, where there are several. */
  counter_name?: string
  /** Only of a stored report: the notes and coins that were counted. */
  cash_count_enabled?: number
  denominations_arr?: NonNullable<StoredReport['denominations']>
}

export interface Shift {
  /** The entry that opened the cashier, first. */
  readonly openEntries: readonly CashEntryRecord[]
  /**
   * Just the first is used: its amount is the cash that was counted, and its staff member goes on
   * the report.
   */
  readonly closeEntries: readonly CashEntryRecord[]
  /** The orders completed meanwhile, and their bills. */
  readonly orders: readonly object[]
  readonly bills: readonly SlipBill[]
  readonly drawers: readonly DrawerRecord[]
  readonly entries: readonly CashEntryRecord[]
}

interface Circumstances {
  readonly country: string
  /**
   * For error messages and the approval text, not for the labels on the slip.
   */
  readonly language: string
  readonly deviceIdentifier: string | null
  /** Seconds since the epoch. */
  readonly now: number
}

export function cashierReport(
  restaurant: SlipRestaurant | null | undefined,
  shift: Shift,
  approver: SlipStaff | null,
  { country, language, deviceIdentifier, now }: Circumstances,
): CashierReportFigures {
  const refuse = (reason: string) => new Error(localize(reason, language))
  const [drawer] = shift.drawers
  const [opened] = shift.openEntries
  const [closed] = shift.closeEntries
  if (!restaurant) throw refuse('restaurantNotFoundError')
  if (!drawer) throw refuse('cash_management_system_not_found')
  if (isDrawerOpen(drawer)) throw refuse('close_cashier_for_cashier_report')
  if (!opened || !closed) throw refuse('no_entries_found')

  // The opening entry belongs to its own shift, since the comparison with the start is inclusive;
  // that is how its amount becomes the opening float. If its creation time is 0 or missing, the
  // drawer's `active_epoch` is the start instead.
  const info = getCashInfo(restaurant, opened.created_at, shift.drawers, shift.entries, country, language)
  // A counter's last shift may end after the restaurant has given its counters up.
  const hasCounters = isMultipleCashierEnabled(restaurant) || Boolean(drawer.counter_name)
  // With counters, a drawer without a name gets the payments that have none either; `null` takes
  // the cash of all counters. A shift without orders has no cash sales, whatever the bills hold.
  const sales = shift.orders.length ? cashSales(shift.bills, hasCounters ? (drawer.counter_name ?? '') : null) : 0
  const [cashIn, cashOut, expected] = [info['total-cash-in'], info['total-cash-out'], info['cash-in-drawer']]
  const counted = closed.amount ?? 0
  // With 250 in, 30 out, a float of 100, sales of 200 and 310 counted, this gives 50 from others,
  // a net 220, an expected 320 and a difference of -10, a shortage. A positive difference means
  // too much cash.
  const amounts = {
    opening_cash_float: info['total-open-cashier'],
    total_cash_in: cashIn,
    cash_in_sales: sales,
    cash_in_others: cashIn - sales,
    total_cash_out: cashOut,
    net_cash_balance: cashIn - cashOut,
    expected_cash_in_drawer: expected,
    actual_cash_in_drawer: counted,
    excess_short_cash: counted - expected,
  }

  // The shift ends at `now`, not at the time of the closing entry, so a report made a minute after
  // closing shows the later time.
  const opening = reportTime(opened.created_at ?? 0, restaurant)
  const closing = reportTime(now, restaurant)
  return {
    date: closing.date,
    time: closing.time,
    open_cashier_date_time: `${opening.date} ${opening.time}`,
    close_cashier_date_time: `${closing.date} ${closing.time}`,
    cashier_open_date: opening.date,
    cashier_open_time: opening.time,
    ...amountTexts(amounts, country),
    staff_name: closed.staff_name ?? '',
    close_cashier: `${localize('APPROVED BY', language)} ${(approver?.user_name || 'Staff').toUpperCase()}`,
    printerName: cashPrinter(restaurant),
    ...(hasCounters && deviceIdentifier && { counter_name: drawer.counter_name ?? '' }),
  }
}

/** The same figures from a report that was stored when its shift was closed. */
export function viewCashierReport(
  restaurant: SlipRestaurant | null | undefined,
  stored: StoredReport,
  country: string,
  language: string,
): CashierReportFigures {
  if (!restaurant) throw new Error(localize('restaurantNotFoundError', language))
  // The time is worked out again from the closing epoch, but the date and both date-times are the
  // stored texts.
  return {
    date: stored.date ?? '',
    time: reportTime(stored.close_cashier_epoch ?? 0, restaurant).time,
    open_cashier_date_time: stored.open_cashier_date_time ?? '',
    close_cashier_date_time: stored.close_cashier_date_time ?? '',
    ...amountTexts(stored, country),
    staff_name: stored.staff_name ?? '',
    close_cashier: stored.close_cashier ?? '',
    printerName: cashPrinter(restaurant),
    ...(stored.counter_name && { counter_name: stored.counter_name }),
    cash_count_enabled: stored.cash_count_enabled ?? 0,
    denominations_arr: stored.denominations ?? [],
  }
}

/** `counter`: only what was taken there. */
function cashSales(bills: readonly SlipBill[], counter: string | null): number {
  // Goes by payments, not bills, so a bill paid partly in cash adds just its cash part.
  return bills
    .flatMap(({ payments }) => payments ?? [])
    .filter((payment) => isReceived(payment) && payment.payment_method?.toLowerCase() === 'cash')
    .filter(({ counter_name }) => counter === null || (counter_name ?? '') === counter)
    .reduce((sum, { amount }) => sum + (amount ?? 0), 0)
}

/** The report as it is stored, its amounts as plain decimal numbers: on paper they have the country's form. */
export const reportToStore = (
  figures: Partial<CashierReportFigures>,
  opened: CashEntryRecord,
  closed: CashEntryRecord,
  country: string | null | undefined,
): Partial<CashReport> => ({
  restaurant_id: closed.restaurant_id,
  counter_name: closed.counter_name,
  device_id: closed.device_id,
  ...Object.fromEntries(reportAmounts.map((name) => [name, String(convertToDecimal(figures[name], country))])),
  date: figures.cashier_open_date?.split('/').reverse().join('-'),
  open_cashier_epoch: opened.created_at,
  open_cashier_date_time: figures.open_cashier_date_time,
  close_cashier_epoch: closed.created_at,
  close_cashier_date_time: figures.close_cashier_date_time,
  close_cashier_txn_id: closed.txn_id,
  close_cashier: figures.close_cashier,
  staff_name: figures.staff_name,
})

type ReportAmount = (typeof reportAmounts)[number]

function amountTexts(
  amounts: { readonly [K in ReportAmount]?: number | string | null },
  country: string,
): Partial<Record<ReportAmount, string>> {
  // `null` marks an amount that isn't known and leaves its key out, whereas 0 stays and is
  // printed.
  const known = reportAmounts.filter((key) => amounts[key] !== null)
  return Object.fromEntries(known.map((key) => [key, amountText(amounts[key], country)]))
}

/**
 * `reportToStore` splits this date at the slashes and reverses it, 05/03/2024 to 2024-03-05;
 * another order or separator here would spoil the stored date.
 */
function reportTime(seconds: number, restaurant: SlipRestaurant): { date: string; time: string } {
  const { year, month, day, hour, minute, dayPeriod } = wallClock(seconds, restaurant)
  return { date: `${day}/${month}/${year}`, time: `${hour}:${minute} ${dayPeriod}` }
}

/**
 * A cash printer of nothing but blanks counts as none and gives way to `printer`; with neither,
 * the result is an empty text.
 */
export function cashPrinter({ cash_mgt_printer, printer }: SlipRestaurant): string {
  return cash_mgt_printer?.trim() || printer || ''
}
