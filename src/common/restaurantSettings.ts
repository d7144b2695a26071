/** What these readers look at in a restaurant's record; a switch is a number, a Boolean or a text. */
export interface RestaurantSwitches {
  readonly settings?: {
    readonly global?: {
      readonly multiple_cashier?: unknown
      readonly print_v2_enabled?: unknown
      readonly is_show_delay_print?: unknown
      readonly enable_pre_paid_order?: number | null
      readonly pre_paid_order?: number | null
    } | null
  } | null
  readonly receipt_printers?: readonly BillingCounter[] | null
}

/** One that is in use has status 1. */
export interface BillingCounter {
  readonly status?: number | null
  readonly counter_name?: string | null
  readonly device_ids?: readonly string[] | null
}
type Restaurant = RestaurantSwitches | null | undefined

const globalOf = (restaurant: Restaurant) => restaurant?.settings?.global

export const isMultipleCashierEnabled = (restaurant: Restaurant) => Boolean(globalOf(restaurant)?.multiple_cashier)
export const isPrintV2Enabled = (restaurant: Restaurant) => Boolean(globalOf(restaurant)?.print_v2_enabled)
export const isShowDelayPrint = (restaurant: Restaurant) => Boolean(globalOf(restaurant)?.is_show_delay_print)

const deliveryOnly = 2

/** Whether guests pay before the kitchen starts, and for which order types (a bit mask). */
export function getPrepaidOrderSettingsFromRestaurant(restaurant: Restaurant) {
  const { enable_pre_paid_order, pre_paid_order } = globalOf(restaurant) ?? {}
  return { enable_prepaid_order: enable_pre_paid_order || 0, prepaid_order: pre_paid_order || deliveryOnly }
}

/** Several settings hold one switch a bit. */
export const getBitWiseBoolean = (mask: number | null | undefined, bit: number | null | undefined): boolean =>
  ((mask ?? 0) & (bit ?? 0)) !== 0

/** Each is set once its collection has come down with the first sync. */
export interface RetrievalStatus {
  readonly restaurantDeviceRetrievalStatus: boolean
  readonly subCategoryListRetrievalStatus: boolean
  readonly categoryListRetrievalStatus: boolean
  readonly orderDetailListRetrievalStatus: boolean
  readonly orderBillingListRetrievalStatus: boolean
  readonly staffAttendanceListRetrievalStatus: boolean
  readonly discountListRetrivalStatus: boolean
}

export async function checkCompleteDataSavedInLocal(flags: RetrievalStatus): Promise<boolean> {
  return Object.values(flags).every(Boolean)
}
