import { sum } from './amounts'

/** What a line's quantity counts: pieces, or grams and millilitres of one. */
interface Sold {
  readonly unit?: string | null
}

/** The measure of a dish that is sold by weight or volume; its quantity counts grams or millilitres then. */
export function measureOf({ unit }: Sold): string | undefined {
  return unit === 'gm' || unit === 'ml' ? unit : undefined
}

/** How many of a dish stand on these lines. */
export const unitsIn = (lines: readonly Line[], dish: string): number =>
  sum(lines, ({ order_item_id, item_quantity }) => (order_item_id === dish ? (item_quantity ?? 0) : 0))

interface Line {
  readonly order_item_id: string | null
  readonly item_quantity: number | null
}

/** How many things come to the table: 600 grams of crab are one. */
export const piecesOf = (dish: Sold, quantity: number): number => (measureOf(dish) ? 1 : quantity)

/** What staff mean by one of a dish when they take it off or hand it over: all grams of the crab. */
export const unitsOfPiece = (dish: Sold, quantity: number): number => (measureOf(dish) ? quantity : 1)
