import type { SlipBody } from '../layout/rows'

/** A guest's bill before it is laid out: every text and amount on it. */
export interface BillSlip {
  readonly type: 'receipt'
  readonly printerName: string
  readonly ptr_id: 'master'
  readonly logo?: string
  readonly header: readonly string[]
  readonly body: SlipBody
  readonly order: {
    readonly currency: string
    readonly allergic_items: readonly string[]
    readonly items: readonly BillItem[]
    readonly bill: readonly BillRow[]
  }
  /** Only the first text is printed; it may hold several lines. */
  readonly footer: readonly string[]
}

export interface BillItem {
  readonly name: string
  readonly qty: number
  readonly unit: string
  /** What `qty` counts of a dish by weight or volume: "gm" or "ml". */
  readonly measure?: string
  readonly price: number
  readonly amount: number
  readonly addon: string
  readonly variant: string
  readonly item_discount: number
  readonly combo_name: string
}

/** An amount, or a text such as the way to pay; "unpaid" prints nothing and marks the whole bill. */
export interface BillRow {
  readonly name: string
  readonly value: number | string
}
