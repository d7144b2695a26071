/** One line of a bill. Discounts, cash-back and commission are negative. */
export interface FeeLine {
  readonly id: string
  readonly name: string
  readonly value: number
  readonly reason?: string
}

/** A step of the bill gives the line it adds, or none. */
export function lineUnlessZero(id: string, name: string, value: number): FeeLine[] {
  return value === 0 ? [] : [{ id, name, value }]
}

export function localize(key: FeeNameKey, language: string | null = 'en-US'): string {
  return language === 'id-ID' ? indonesian[key] : english[key]
}

const english = {
  itemTotal: 'Item Total',
  roundOff: 'Round Off',
  byRestaurant: 'By Restaurant',
  itemLevel: 'Item Level',
  deliveryFee: 'Delivery Fee',
  discount: 'Discount',
  topup: 'Topup',
  byRest: 'By Restaurant',
}

const indonesian: Record<FeeNameKey, string> = {
  itemTotal: 'Total Item',
  roundOff: 'Pembulatan',
  byRestaurant: 'Oleh Restoran',
  itemLevel: 'Tingkat Barang',
  deliveryFee: 'Biaya Pesan Antar',
  discount: 'Diskon',
  topup: 'Top Up',
  byRest: 'Oleh Restoran',
}

type FeeNameKey = keyof typeof english
