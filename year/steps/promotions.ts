/*
 * Draws one promotion that can be used right now and turns it into a bill discount, or gives null
 * when none is left.
 */
import type { Chance } from '../../backend/sample/random'
import { now } from '../../src/common/clock'
import { asBillDiscount, openDiscount } from '../../src/ordering/discounts/form'
import { presetsOnOffer, refusalOf } from '../../src/ordering/discounts/presets'
import type { BillDiscount } from '../../src/store/commands'
import type { Till } from '../page/app'

/** One of the restaurant's own promotions that its popup lets staff choose. */
export function choosePromotion({ state }: Till, chance: Chance, isForCart: boolean): BillDiscount | null {
  const { restaurantDetail, discountList } = state.realmReducer
  const presets = presetsOnOffer(discountList, restaurantDetail?.time_zone, now())
  // `presetsOnOffer` has already narrowed the list by time; here a preset stays only if
  // `refusalOf` has nothing against it for this cart or bill and network status.
  const preset = chance.pick(presets.filter((each) => !refusalOf(each, isForCart, state.user.netStatus)))
  return preset ? asBillDiscount({ ...openDiscount(null, 'presets'), preset }) : null
}
