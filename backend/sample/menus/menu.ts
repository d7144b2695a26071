/** How a sample menu is written down. Keys tie dishes, options, add-ons and kitchen counters together. */
export interface Menu {
  options: Record<string, OptionGroup>
  addOns: Record<string, [name: string, price: number, most: number]>
  sections: Section[]
  /** Dishes that staff have typed in at the counter. */
  openItems: Section['dishes']
}

export interface OptionGroup {
  name: string
  /** Fewest and most options that a guest chooses; 0 makes the group optional. */
  choose: [least: number, most: number]
  options: [name: string, price: number][]
}

/** A heading of the menu; sections of one category follow each other. */
export interface Section extends Extras {
  category: string
  name: string
  counter: string
  picture: string
  dishes: [code: string, name: string, price: number, more?: Extras][]
}

/** What holds for one dish, or for all of its section. */
export interface Extras {
  options?: string[]
  addOns?: string[]
  minutes?: number
  /** A combo's dishes by code, with units. */
  combo?: [code: string, quantity: number][]
  /** The price is for so many grams. */
  grams?: number
  /** On no menu: typed in at the counter. */
  isOpenItem?: true
  /** Staff enter the price. */
  openPrice?: true
  /** Percent off when it is taken away or delivered. */
  awayDiscount?: number
  soldOut?: true
  /** Order types: 1 dine-in, 2 delivery, 4 takeaway. */
  soldFor?: number
}
