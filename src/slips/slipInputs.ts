import type { InputOf, order_billing, order_detail } from '../database/schema'

export type OrderRecord = InputOf<typeof order_detail>

/** An order with what a print request adds to it. */
export interface SlipOrder extends Omit<OrderRecord, 'allergic_items'> {
  readonly allergic_items?: readonly string[]
  /** Who is on duty. */
  readonly sname?: string | null
  /** The guest whose share of a split bill is printed. */
  readonly guest_name?: string | null
}

export type SlipBill = InputOf<typeof order_billing>

export interface SlipStaff {
  readonly user_name?: string | null
}
