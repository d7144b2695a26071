import type { Pool } from 'pg'
import { sum } from '../../src/billing/amounts'
import { AppConstants } from '../../src/common/appConstants'
import { nowInSeconds } from '../../src/common/clock'
import { roundUptoN } from '../../src/common/money'
import { paymentRefusal, refusalText } from '../../src/common/orderEnding'
import { isPaid, PaymentStatus } from '../../src/common/orderStatus'
import { newUuid } from '../../src/common/randomText'
import { order_billing, order_detail, rd } from '../../src/database/schema'
import { readAsServer, transaction, writeAsServer, writeInside, type Editor } from '../sync'
import { recordPayment } from './recordPayment'

/** What a guest has been asked to pay on the card terminal or by a QR code. */
export interface Charge {
  invoice: string
  /** The terminal's own number for it. */
  reference: number
  restaurant_id: string
  way: Way
  /** What each bill owed when it was asked for. */
  shares: { order_id: string; amount: number }[]
  state: 'open' | 'paid' | 'failed' | 'cancelled'
}

/** How each way to pay stands on a bill. */
export const recordedAs = {
  terminal: { payment_method: 'Corvana Credit Card Terminal', payment_channel: 'pine-labs-pos-channel' },
  duitNow: { payment_method: AppConstants.duitNow, payment_channel: AppConstants.duit_channel_id },
  qris: { payment_method: 'QRIS', payment_channel: AppConstants.kQris },
}

export type Way = keyof typeof recordedAs

export const chargeTables = `
  create table if not exists charges (
    invoice text primary key,
    reference serial,
    restaurant_id text not null,
    way text not null,
    shares jsonb not null,
    state text not null default 'open',
    opened_at timestamptz not null default now()
  );`

export const amountOf = ({ shares }: Charge): number => roundUptoN(sum(shares, ({ amount }) => amount))

interface Question {
  restaurant: string
  way: Way
  orderIds: string[]
  /** Devices may choose it, to call off a charge whose answer they never got. */
  invoice?: string
}

/** Asks for what these orders owe, in place of earlier charges of this way for them. Or says why it can't. */
export async function openCharge(pool: Pool, question: Question): Promise<Charge | string> {
  const { restaurant, way, orderIds: ids, invoice = newUuid() } = question
  const bills = await readAsServer(pool, restaurant, order_billing, { order_id: ids })
  const ticked = [...new Set(ids)].map((id) => bills.find(({ order_id }) => order_id === id))
  if (ticked.includes(undefined)) return 'This order is not known yet. Please try again.'
  const orders = await readAsServer(pool, restaurant, order_detail, { order_id: ids })
  const [refusal] = orders.flatMap((order) => refusalText(order, paymentRefusal) ?? [])
  if (refusal) return refusal
  const shares = ticked.flatMap((bill) => (isPaid(bill!) ? [] : { order_id: bill!.order_id, amount: bill!.balance }))
  if (!shares.length) return 'The order has already been paid'

  // Devices hear of this, so once a copy of the data from before is put back, they know that the charge may be lost.
  await writeAsServer(pool, restaurant, (edit) => void (edit.objects(rd)[0].last_active_time = nowInSeconds()))
  await pool.query(
    `update charges set state = 'cancelled' where restaurant_id = $1 and way = $2 and state = 'open' and invoice <> $4
       and exists (select from jsonb_array_elements(shares) share where share->>'order_id' = any($3))`,
    [restaurant, way, ids, invoice],
  )
  const { rows } = await pool.query(
    `insert into charges (invoice, restaurant_id, way, shares) values ($1, $2, $3, $4)
     on conflict (invoice) do update set shares = excluded.shares
       where charges.restaurant_id = excluded.restaurant_id and charges.state = 'open' returning *`,
    [invoice, restaurant, way, JSON.stringify(shares)],
  )
  return rows[0] ?? 'This payment has been cancelled'
}

export async function findCharge(pool: Pool, invoice: string): Promise<Charge | undefined> {
  return (await pool.query('select * from charges where invoice = $1', [invoice])).rows[0]
}

/** Newest first. A guest may still pay when the device has long stopped counting down. */
export async function openCharges(pool: Pool): Promise<Charge[]> {
  const { rows } = await pool.query(
    `select * from charges where state = 'open' and opened_at > now() - interval '15 minutes' order by reference desc`,
  )
  return rows
}

/**
 * False when it is too late for that: the guest has paid. A charge that isn't known yet, because its question is slower
 * than this one, will not open any more.
 */
export async function cancelCharge(pool: Pool, restaurant: string, invoice: string): Promise<boolean> {
  const { rowCount } = await pool.query(
    `insert into charges (invoice, restaurant_id, way, shares, state) values ($1, $2, 'terminal', '[]', 'cancelled')
     on conflict (invoice) do update set state = 'cancelled'
       where charges.restaurant_id = excluded.restaurant_id and charges.state <> 'paid'`,
    [invoice, restaurant],
  )
  return rowCount === 1
}

/** The bank has answered: the payment, or its failure, goes onto all bills of the charge as the charge ends. */
export function endCharge(pool: Pool, invoice: string, outcome: 'paid' | 'failed'): Promise<void> {
  return transaction(pool, async (client) => {
    const {
      rows: [charge],
    } = await client.query<Charge>(`update charges set state = $2 where invoice = $1 and state = 'open' returning *`, [
      invoice,
      outcome,
    ])
    if (charge) await writeInside(client, charge.restaurant_id, (edit) => putOnBills(edit, charge, outcome))
  })
}

function putOnBills(edit: Editor, { invoice, way, shares }: Charge, outcome: 'paid' | 'failed'): void {
  const ids = shares.map(({ order_id }) => order_id)
  for (const { order_id, amount } of shares) {
    const [bill] = edit.objects(order_billing, { order_id })
    if (!bill) continue
    const payment = {
      ...recordedAs[way],
      ...(ids.length > 1 && { merged_with: ids[0], merged_along: ids.filter((id) => id !== order_id) }),
      ...(outcome === 'failed' && { status: PaymentStatus.Failed, error_desc: 'Declined by the bank' }),
      payment_id: invoice,
      transaction_id: invoice,
      amount,
    }
    recordPayment(edit, bill, payment)
  }
}
