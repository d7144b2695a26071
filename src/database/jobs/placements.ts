/** Carts that have become an order in this run of the app, or are becoming one. */
const placements = new Map<string, Promise<void>>()

/** Makes an order from a cart. A second press does nothing; after a failure the cart may be tried again. */
export async function placeOnce(cartId: string, place: () => Promise<void>): Promise<void> {
  if (placements.has(cartId)) return
  const placement = place()
  placements.set(cartId, placement)
  try {
    await placement
  } catch (error) {
    placements.delete(cartId)
    throw error
  }
}

/** Ends when no order is being made from the cart any more. */
export async function placementOf(cartId: string): Promise<void> {
  await placements.get(cartId)?.catch(() => {})
}
