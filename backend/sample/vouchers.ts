/**
 * A voucher as the sample's head offices issue it, with its value and limits in the currency of
 * its country. The table below holds them by country code, and `vouchersFor` picks a restaurant's
 * list.
 */
export interface Voucher {
  title: string
  code: string
  value: number
  /** The smallest bill that it may be used for. */
  leastBill: number
  usesPerDay: number
}

/** Those of the head offices in each country. */
const vouchers: Record<string, Voucher[]> = {
  MY: [
    { title: 'Birthday Treat RM 10', code: 'BIRTHDAY10', value: 10, leastBill: 0, usesPerDay: 50 },
    { title: 'Family Feast RM 30', code: 'FEAST30', value: 30, leastBill: 150, usesPerDay: 50 },
    { title: 'Gift Card RM 500', code: 'GIFT500', value: 500, leastBill: 0, usesPerDay: 1 },
  ],
  ID: [
    { title: 'Ulang Tahun Rp 25.000', code: 'ULTAH25', value: 25_000, leastBill: 0, usesPerDay: 50 },
    { title: 'Kartu Hadiah Rp 1.250.000', code: 'HADIAH', value: 1_250_000, leastBill: 0, usesPerDay: 1 },
  ],
}

/**
 * A missing restaurant, a null code or a country without vouchers gives an empty list, so callers
 * need no check of their own.
 */
export const vouchersFor = (restaurant?: { readonly country_code?: string | null } | null): Voucher[] =>
  vouchers[restaurant?.country_code ?? ''] ?? []
