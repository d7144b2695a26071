import { PrintLanguage, type SlipType } from './constants'
import { DefaultConfigurablePrintSettings, type ConfigurablePrintSettings } from './layout/fieldTables'

/** What a setting reads as until the restaurant sets it; the types say what it holds then. */
const number = 0 as number
const text = 0 as string | 0
const texts = 0 as readonly string[] | 0

const printDefaults = {
  response_format: null as number | null,
  configurable_settings: DefaultConfigurablePrintSettings as ConfigurablePrintSettings,
  slip_font: {} as SlipFonts,
  master_docket: number,
  on_accept_new_order: number,
  on_accept_new_itr: number,
  void_enabled: number,
  on_void_unaccepted: number,
  on_void_accepted: number,
  on_void_new_itr: number,
  on_decline: number,
  on_table_change: number,
  show_op_order_id: number,
  master_docket_printer: text,
  format_code: text,
  void_format_code: text,
  separate_docket: number,
  void_separate_docket: number,
  master_counter_itr_list: number,
  custom_counter_note: text,
  counter_footer: texts,
  header: 0 as BillHeader | 0,
  footer: texts,
  show_logo: number,
  pmt_mode_in_body: number,
  sname: number,
  uname: number,
  split_addon_variant: number,
  qty_align: text,
  char_page_code: number,
  feed_point: number,
  language_code: number,
  print_bahasa: number,
  font_size: text,
  cash_mgt_format_override: number,
}

const menuDefaults = { item_code: number, pax: number }

type SettingValues = typeof printDefaults & typeof menuDefaults

/** Per slip kind "m" prints its rows one size larger, "l" all of them large. */
export type SlipFonts = Stored<Record<SlipType, string>>

export type BillHeader = Stored<Record<'custom' | 'prepend' | 'append', readonly string[]>>

/** Stored records hold null for what was never set; small ones leave it out. */
export type Stored<T> = { readonly [K in keyof T]?: T[K] | null }

/** The part of the restaurant's record that shapes its slips. */
export interface SlipRestaurant {
  readonly id?: string | null
  readonly name?: string | null
  readonly nameid?: string | null
  readonly address?: string | null
  readonly country?: string | null
  readonly curr_sym?: string | null
  readonly time_zone?: string | null
  readonly foodcourt?: string | null
  readonly block_pmt?: readonly Stored<{ payment_method: string }>[] | null
  readonly custom_print?: readonly Stored<{ item_id: string; count: number }>[] | null

  readonly printer?: string | null
  readonly cash_mgt_printer?: string | null
  readonly print_logo?: string | null
  /** One for each billing counter. */
  readonly receipt_printers?:
    | readonly Stored<{
        status: number
        device_ids: readonly string[]
        printer_ip: string
      }>[]
    | null
  readonly settings?: {
    readonly print?: Stored<typeof printDefaults & { p_width: number; label_format_v2: number }> | null
    readonly menu?: Stored<typeof menuDefaults> | null
    readonly global?: Stored<{
      multiple_cashier: number
      enable_qr_on_print: number
      partnership: string
      is_pos_prepaid_enabled: number
      is_kiosk: number
      force_close_cash_mgt: number
    }> | null
  } | null
}

/** Who sent an order: the restaurant's own channels, or a delivery platform. */
export interface OrderOrigin {
  readonly platform?: string | null
  readonly order_by?: string | null
}

/** One print setting of the restaurant, or its default. `order` matters to `show_op_order_id` alone. */
export function getSettingVal<K extends keyof SettingValues>(
  restaurant: SlipRestaurant | null | undefined,
  key: K,
  order?: OrderOrigin,
): SettingValues[K]
export function getSettingVal(
  restaurant: SlipRestaurant | null | undefined,
  key: keyof SettingValues,
  order: OrderOrigin = {},
): unknown {
  const { print, menu } = restaurant?.settings ?? {}
  if (key === 'response_format') {
    // 0 is a choice of its own here: the old layouts.
    const format = print?.response_format ?? -1
    return format >= 0 ? format : null
  }
  if (key === 'show_op_order_id' && !cameByItself(order)) return 0
  if (isKeyOf(menuDefaults, key)) return menu?.[key] || menuDefaults[key]
  if (isKeyOf(printDefaults, key)) return print?.[key] || printDefaults[key]
  return null
}

/** Whether the restaurant's printers still get the slips from before print records. */
export function usesOldFormat(restaurant: SlipRestaurant): boolean {
  return getSettingVal(restaurant, 'response_format') === 0
}

export function getPrintLanguage(restaurant: SlipRestaurant | null | undefined): PrintLanguage {
  return getSettingVal(restaurant, 'print_bahasa') ? PrintLanguage.INDONESIA : PrintLanguage.DEFAULT
}

/** Orders that staff type in for a platform don't carry the platform's own number. */
function cameByItself({ platform, order_by }: OrderOrigin): boolean {
  return !!platform && platform !== 'corvana' && order_by === 'auto'
}

function isKeyOf<T extends object>(defaults: T, key: PropertyKey): key is keyof T {
  return Object.hasOwn(defaults, key)
}
