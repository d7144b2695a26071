/*
 * Composes the bill of one order from its parts: orderBody gives the texts at the top, billItems
 * the dishes and billRows the amounts and ways of payment. The result is a BillSlip that doesn't
 * depend on a layout. A caller who merges several orders takes it as it is, and otherwise
 * convertReceiptObj turns it into the record to print.
 */
import { SlipBit } from '../constants'
import { separateAddress } from '../layout/freeLines'
import type { SlipRecord } from '../oldRecord'
import { customerPhone, orderBody } from '../orderBody'
import { getPrintLanguage, getSettingVal, type SlipRestaurant } from '../printSettings'
import type { SlipBill, SlipOrder } from '../slipInputs'
import { countOf } from '../texts/itemTexts'
import { isCounterOrder } from '../texts/orderTexts'
import { billItems } from './billItems'
import { convertReceiptObj } from './billLayout'
import { billRows } from './billRows'
import type { BillSlip } from './billSlip'

/** The bill of one order; `raw` keeps it from being laid out, so that it can be merged with others. */
export function generateBillReceipt(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  bill: SlipBill | undefined,
  raw: true,
): BillSlip
/**
 * The last three parameters are passed on to the layout and have no effect on a raw slip.
 */
export function generateBillReceipt(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  bill: SlipBill | undefined,
  raw?: false,
  deviceIdentifier?: string,
  userAppBaseUrl?: string,
  showPayQr?: boolean,
): SlipRecord
export function generateBillReceipt(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  bill: SlipBill | undefined,
  raw = false,
  deviceIdentifier = '',
  userAppBaseUrl = '',
  showPayQr = false,
): BillSlip | SlipRecord {
  const slip = billSlipOf(order, restaurant, bill)
  if (raw) return slip
  const { bill_receipt } = getSettingVal(restaurant, 'configurable_settings')
  return convertReceiptObj(slip, restaurant, bill_receipt, deviceIdentifier, userAppBaseUrl, showPayQr)
}

function billSlipOf(order: SlipOrder, restaurant: SlipRestaurant, bill: SlipBill | undefined): BillSlip {
  const { order_type, ...body } = orderBody(order, restaurant, SlipBit.BILL)
  const items = billItems(order, restaurant, bill, isCounterOrder(order_type, getPrintLanguage(restaurant)))
  const { rows, paymentModes } = billRows(order, restaurant, bill)
  // For a guest named Ben the invoice number ends in ` (Ben)`; a missing or blank name adds
  // nothing.
  const guest = order.guest_name?.trim() ? ` (${order.guest_name})` : ''
  const footer = getSettingVal(restaurant, 'footer')
  return {
    type: 'receipt',
    printerName: restaurant.printer || 'Cashier',
    ptr_id: 'master',
    logo: (getSettingVal(restaurant, 'show_logo') > 0 && restaurant.print_logo) || undefined,
    header: headerLines(restaurant),
    body: {
      ...body,
      order_type,
      invoice_no: body.invoice_no + guest,
      order_id: order.order_id,
      platform: order.platform,
      customer_phone: customerPhone(order),
      no_of_items: countOf(items),
      payment_type: getSettingVal(restaurant, 'pmt_mode_in_body') > 0 ? paymentModes.join(', ') : undefined,
    },
    order: {
      currency: restaurant.curr_sym || 'RM',
      allergic_items: order.allergic_items ?? [],
      items,
      bill: rows,
    },
    footer: footer || [],
  }
}

function headerLines(restaurant: SlipRestaurant): readonly string[] {
  // The fallback to an empty object lets a restaurant without header settings get its name and
  // address.
  const { custom, prepend, append } = getSettingVal(restaurant, 'header') || {}
  // Custom lines replace the whole header, including name and address; an empty list doesn't count
  // as custom.
  if (custom?.length) return custom
  const lines = [restaurant.name ?? '', ...(prepend ?? [])]
  return [...separateAddress(lines, restaurant.address), ...(append ?? [])]
}
