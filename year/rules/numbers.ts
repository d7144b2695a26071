import type { Books } from './books'

/** No two orders have the same number, and none of a day are called alike. */
export function numbersDiffer({ order_detail: orders }: Books): string[] {
  const numbers = orders.map(({ order_no }) => `the number ${order_no}`)
  const calls = orders.map(({ order_seq, date }) => `the name #${order_seq} on ${date}`)
  return [...numbers, ...calls]
    .filter((name, place, names) => names.indexOf(name) < place)
    .map((name) => `two orders have ${name}`)
}
