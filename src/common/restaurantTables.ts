import { AppConstants } from './appConstants'

/** Small fixed tables of the trade. Readers that need a list of their own copy it first. */

/** Settings that hold several switches in one number; `getBitWiseBoolean` reads one of them. */
export const bitMappings = {
  print: { bill_receipt: 1, counter_receipt: 2, master_order_list: 4, master_docket: 8 },
  cash_drawer: { cash_in: 1, cash_out: 2, drawer_kick: 4, open_cashier: 8, close_cashier: 16 },
  item_code: { partner_app: 1, user_app: 2, pos: 4, bill_receipt: 8, counter_receipt: 16 },
  skip_pkg_chrg: { user_app: 1, partner_app: 2 },
  auto_accept: { dine_in: 1, delivery: 2, takeaway: 4 },
  pre_paid_order: { dine_in: 1, delivery: 2, takeaway: 4 },
  split_addon_variant: { addon: 1, variant: 2 },
  o_type: { dine_in: 1, delivery: 2, takeaway: 4 },
} as const

/** What the coins and notes of Malaysia and of Indonesia are worth. */
export const my_denominations: readonly string[] = AppConstants.MY_DENOM.map(({ value }) => value)
export const id_denominations: readonly string[] = AppConstants.ID_DENOM.map(({ value }) => value)

/** The order types that every restaurant has; its delivery platforms come after them. */
export const staticOrderType = [
  { id: 0, name: 'Dine In', img: 'dining_room.png', img_src: '', platform: 'corvana', order_type: 0, email: null },
  { id: 2, name: 'Takeaway', img: 'lunch.png', img_src: '', platform: 'corvana', order_type: 2, email: null },
] as const

/** The tiles of the menu's categories take these in turn. */
// oxfmt-ignore
export const staticCategoryColorsList: readonly string[] = [
  '#00B1E3', '#B3D6DC', '#B1D897', '#D6D4BD', '#FEF693', '#FBDEA4', '#FECEA7', '#F2C3AF', '#D5A8BD', '#EB95B2',
  '#D0B5D4', '#C4BDDC', '#A8CAE5', '#EA9598', '#F8A061', '#B0A4FB', '#A7CAFE', '#F08989', '#89CBE8', '#A6E7C0',
]

export const staticAlphabetList: readonly string[] = [...'abcdefghijklmnopqrstuvwxyz']
