/** What staff take off a whole bill. */
export interface BillDiscount {
  /** A preset's `coupon_id`, or "mm_discount" for a typed one. */
  id: string
  /** A preset's `code`, or "By Restaurant". */
  name: string
  /** "fixed" or "per". */
  type: string
  value: number
  reason: string
  /** A preset is known by its id; its terms come from its record. */
  isPreset?: boolean
}

/** What staff add to a whole bill: "mm_topup", "By Restaurant", "fixed". */
export type Topup = Omit<BillDiscount, 'isPreset'>

/** What staff take off one dish. */
export interface DishDiscount {
  /** "percent" or "fixed". */
  type: string
  /** The percentage, or the amount off each unit. */
  value: number
  /** How many units get it. */
  qty: number
  reason: string
}

/** The empty fields that take any of them off again. */
export const removal = { id: '', name: '', type: '', value: 0, qty: 0, reason: '', isPreset: false }
