import { createSelector } from '@reduxjs/toolkit'
import { anonymousCustomer, phoneOf } from '../../common/anonymousCustomer'
import { AppConstants } from '../../common/appConstants'
import { OrderType } from '../../common/orderStatus'
import type { Order, Restaurant, Table } from '../../database/schema'
import type { ChosenTable, RootState } from '../../store'
import type { Particulars } from '../../store/commands'
import { selectCountry } from '../../store/selectors/restaurant'

/** What staff have said about the order that they take; beside its particulars, what is never stored with it. */
export interface Answers extends Particulars {
  /** The question for the customer has had its answer, if only "nobody". */
  isCustomerDetailSkipped: boolean
}

/** What must be asked before an order is created. */
export type Question = 'pax' | 'customer' | 'table'

/**
 * What staff have entered, and for the rest what the order that gets more dishes has now: another device may have
 * moved it or counted its guests since the screen opened.
 */
export const selectParticulars = createSelector(
  [
    ({ realmReducer }: RootState, addTo: Order | undefined) =>
      addTo && (realmReducer.orderList.find(({ _id }) => _id === addTo._id) ?? addTo),
    selectCountry,
    (_: RootState, __: Order | undefined, entered: Partial<Answers>) => entered,
  ],
  (order, country, entered): Answers => ({ ...prefillDataFromOrder(order, country), ...entered }),
)

function prefillDataFromOrder(order: Order | undefined, country: string | null | undefined): Answers {
  const isNameless = order?.name === anonymousCustomer.name
  const phone = order ? phoneOf(order) : ''
  return {
    pax: order?.pax ?? 0,
    table: order?.table_id ? tableOf(order) : null,
    customer: {
      dialCode: order?.dial_code || (country === 'ID' ? '+62' : '+60'),
      phone,
      name: isNameless ? '' : (order?.name ?? ''),
    },
    isCustomerDetailSkipped: isNameless && !phone,
    skipServiceCharge: order?.skip_service_charge_operation ?? 0,
    skipPackagingCharge: order?.skip_packaging_charge_operation ?? 0,
  }
}

const tableOf = ({ table_id, table_no, floor_id, floor_name }: ChosenTable): ChosenTable => ({
  table_id,
  table_no,
  floor_id,
  floor_name,
})

/** Guests who dine in get a table from staff; other orders have no guests, and a table of the floor plan each. */
export function forOrderType(orderType: number | null, tables: readonly Table[]): Partial<Answers> {
  if (orderType === OrderType.DineIn) return { table: null }
  const id = orderType === OrderType.Takeaway ? AppConstants.kTakeaway : 'dl'
  const table = tables.find(({ table_id }) => table_id === id)
  return table ? { pax: 0, table } : { pax: 0 }
}

/** Whether staff have said for whom the order is. Only guests who dine in have a table that somebody has chosen. */
export const isForSomebody = ({ pax, customer, table }: Partial<Answers>, orderType: number | null): boolean =>
  Boolean(pax || customer?.name || customer?.phone || (table && orderType === OrderType.DineIn))

/** The first thing that the restaurant wants to know and doesn't yet. */
export function openQuestion(
  { pax, customer, isCustomerDetailSkipped, table }: Answers,
  orderType: number | null,
  settings: Restaurant['settings'] | undefined,
  canChooseTable: boolean,
): Question | null {
  const isDineIn = orderType === OrderType.DineIn
  const isCustomerKnown = isCustomerDetailSkipped || customer.name || customer.phone
  if (isDineIn && settings?.menu?.pax === 1 && !pax) return 'pax'
  if (settings?.global?.cust_info_popup === 1 && !isCustomerKnown) return 'customer'
  return isDineIn && !table && canChooseTable ? 'table' : null
}
