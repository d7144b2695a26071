import { endCharge, openCharges, type Charge } from '../../backend/payments/charges'
import type { Chance } from '../../backend/sample/random'
import type { Restaurant } from '../restaurant'

/** A guest's card is accepted or declined. Some answers come twice. */
export async function answerForBank(restaurant: Restaurant, chance: Chance): Promise<void> {
  const charge = chance.pick(await chargesOf(restaurant))
  const outcome = chance.happens(0.6) ? 'paid' : 'failed'
  for (let times = 1 + chance.below(2); charge && times > 0; times--) {
    await endCharge(restaurant.pool, charge.invoice, outcome)
  }
}

/** What guests could still pay. */
export const chargesOf = async ({ pool, house }: Restaurant): Promise<Charge[]> =>
  (await openCharges(pool)).filter(({ restaurant_id }) => restaurant_id === house.id)
