/** Where a docket goes: a kitchen counter, a bucket for dishes without one, or an add-on's own printer. */
export interface DocketHead {
  readonly kitchen_counter_id: string
  readonly counterName: string
  readonly printerName: string
  readonly ptr_id: string
  /** Set at counters that print labels in place of dockets. */
  readonly label?: LabelSettings
}

/** The id by which staff ask for a docket again: dishes whose counters are gone stand under "Unmapped Items" too. */
export const askedForAs = ({ kitchen_counter_id: id }: DocketHead): string =>
  id === 'default_override' ? 'default' : id

export const isAmong = (counters: readonly DocketHead[], { kitchen_counter_id }: DocketHead): boolean =>
  counters.some((counter) => counter.kitchen_counter_id === kitchen_counter_id)

export interface LabelSettings {
  readonly sticker_width: string
  readonly sticker_height: string
  readonly auto_cut_enabled: number
  readonly is_single_roll: number
}

export interface DocketLine {
  readonly name: string
  readonly qty: number | string
  readonly unit?: string
  readonly addon: string
  readonly variant: string
  readonly note: string
  /** What `qty` counts of a dish by weight or volume: "gm" or "ml". */
  readonly measure?: string
  readonly item_id?: string
  /** The `order_item_id` of the dish that it comes from. */
  readonly dish?: string
  /** The parts of a combo that this counter prepares. */
  readonly combo_name?: string
  readonly strike?: 0 | 1
}

/** One line for one counter. All that a dish puts on paper comes in such pieces. */
export interface DocketPiece {
  readonly itr: number
  readonly head: DocketHead
  readonly line: DocketLine
}

export interface Docket {
  readonly itr: number
  readonly head: DocketHead
  readonly lines: DocketLine[]
}

/** The pieces on their dockets: one for each batch at each counter, in the order in which they open. */
export function docketsOf(pieces: readonly DocketPiece[]): Docket[] {
  const dockets = new Map<string, Docket>()
  for (const { itr, head, line } of pieces) {
    const key = `${itr}_${head.kitchen_counter_id}`
    const docket = dockets.get(key)
    if (docket) docket.lines.push(line)
    else dockets.set(key, { itr, head, lines: [line] })
  }
  return [...dockets.values()]
}

/** No kitchen wants more slips or labels than this for one line; a barcode typed as a quantity would never end. */
const mostSingly = 999

/**
 * A line for each portion, showing the quantity `one`. A dish by weight or volume is a single portion, and so is what
 * nobody can have meant to print one by one.
 */
export function portionsOf(line: DocketLine, one: number | string): DocketLine[] {
  return line.measure || Number(line.qty) > mostSingly
    ? [line]
    : Array.from({ length: Number(line.qty) }, () => ({ ...line, qty: one }))
}
