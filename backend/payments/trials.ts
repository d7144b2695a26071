/*
 * Gathers the payment state that the page of trials shows, and switches one sample restaurant's
 * DuitNow code. Both meet in the setting `duitnow_qrurl`: the switch fills or empties it, and the
 * next state reads it as `fixed` or `dynamic`.
 */
import type { Pool } from 'pg'
import { getLocaleNumber } from '../../src/common/money'
import { rd } from '../../src/database/schema'
import { houses } from '../sample'
import { dapurPandan } from '../sample/houses/dapurPandan'
import { vouchersFor } from '../sample/vouchers'
import { readAsServer, writeAsServer } from '../sync'
import { amountOf, openCharges, recordedAs } from './charges'

/** What the page of trials shows as bank and card terminal. */
export async function paymentState(pool: Pool) {
  const [restaurant] = await readAsServer(pool, dapurPandan.id, rd)
  // A set compares objects by identity, so a voucher is listed once if several houses yield the
  // same object, but equal copies would stay apart.
  const vouchers = new Set(houses.flatMap(({ record }) => vouchersFor(record)))
  return {
    duitnow: restaurant?.settings?.global?.duitnow_qrurl ? 'fixed' : 'dynamic',
    charges: (await openCharges(pool)).map((charge) => {
      const { name, curr_sym, country_code } = houses.find(({ id }) => id === charge.restaurant_id)?.record ?? {}
      const amount = `${curr_sym} ${getLocaleNumber(country_code, amountOf(charge))}`
      return { invoice: charge.invoice, amount, where: `${recordedAs[charge.way].payment_method}, ${name}` }
    }),
    vouchers: [...vouchers].map(({ title, code }) => `${title}: ${code}`),
  }
}

/** Gives the Malaysian restaurant a DuitNow code of its own, or takes it away. */
export function setFixedDuitNow(pool: Pool, isFixed: boolean): Promise<void> {
  return writeAsServer(pool, dapurPandan.id, (edit) => {
    const [restaurant] = edit.objects(rd)
    const global = restaurant?.settings?.global
    // Without global settings there is nowhere to put the code, and the edit changes nothing.
    if (global) global.duitnow_qrurl = isFixed ? `Sample DuitNow code of ${restaurant.name}` : ''
  })
}
