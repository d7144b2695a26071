/*
 * Words the title of a payment from what is being settled, and supplies the order number and first
 * name that such texts take.
 */
import { guestName } from '../common/orderTexts'
import type { Order } from '../database/schema'
import { string } from '../i18n'
import type { Settlement } from './settlement'

export function titleOf({ kind, orders: [order], guestId }: Settlement): string {
  if (kind === 'merged') return string('mergeBillOrder')
  if (!order) return ''
  if (kind === 'order') return string('payingForCustomerOrder', namesOf(order))
  const position = order.guests.findIndex(({ guest_id }) => guest_id === guestId)
  if (position < 0) return ''
  return string('payingFor', { name: guestName(order.guests[position], position) })
}

export const namesOf = (order: Order) => ({ orderNo: `#${order.order_seq}`, customerFirstName: getUserName(order) })

/**
 * " Ana Lim " gives "Ana"; a blank name ends as an empty string, so `||` replaces it like a
 * missing one.
 */
export const getUserName = ({ name }: Order, nameless = 'Corvana'): string => name?.trim().split(' ')[0] || nameless
