import { isDeepStrictEqual } from 'node:util'
import { types, type Books } from './books'

/** Whatever a device holds, it holds as the server does, and what happened once is there once. */
export function sameRecords(books: Books): string[] {
  const differing = Object.keys(types).flatMap((name) => {
    const stored = new Map(books[name as keyof typeof types].map((record) => [record._id, record]))
    return books.tills.flatMap((till, place) =>
      till
        .recordsOf(name)
        .filter((record) => !isDeepStrictEqual(record, stored.get(record._id)))
        .map(({ _id }) => `${name} ${_id} on device ${place + 1}`),
    )
  })
  const uses = books.user_coupon.map(({ order_id, coupon_id }) => `${coupon_id} of order ${order_id}`)
  const repeated = uses.filter((use, index) => uses.indexOf(use) < index)
  return [...differing, ...repeated.map((use) => `the discount ${use} is used twice`)]
}
