import type { discount, InputOf, rd } from '../../src/database/schema'
import type { Menu } from './menus/menu'
import type { StaffPlan } from './staff'

/** All that makes one sample restaurant different from another. */
export interface House {
  id: string
  hq_id: string
  /** Works with the web back office instead of a database of its own. */
  isWebMode?: true
  /** Opens the restaurant's devices; the first of the staff owns it. */
  login: { email: string; password: string }
  /** What its own record says beyond the common settings. */
  record: InputOf<typeof rd>
  menu: Menu
  /** Kitchen counters by the menu's keys; their printers follow the cashier's. */
  counters: Record<string, string>
  floors: { name: string; tables: [name: string, seats: number][] }[]
  staff: StaffPlan[]
  discounts: DiscountPlan[]
  guests: [name: string, phone: string][]
  /** Cash that lies in the drawer in the morning. */
  float: number
  /** The cashier may close while guests are still eating. */
  closesAnyTime?: true
}

/** A discount with the menu's codes in place of ids. */
export interface DiscountPlan extends InputOf<typeof discount> {
  code: string
  /** The dishes it is for, or whose categories or sub-categories it is for (see `applicable_type`), by code. */
  dishes?: string[]
  /** What must be bought: units of any of these dishes. */
  buy?: [quantity: number, ...dishes: string[]]
  /** Days from now that it runs: the first and the last. */
  days?: [from: number, to: number]
}

/** The virtual printers, in the order of their ports: the cashier's, then the kitchen counters'. */
export const printerNames = ['Cashier', 'Kitchen', 'Grill', 'Bar', 'Desserts']

export const printerAddress = (firstPort: number, index: number) => `127.0.0.1:${firstPort + index}`
