import { AppConstants } from '../../common/appConstants'
import { string } from '../../i18n'
import { apisRequest } from '../../net'
import { showToast } from '../../platform/toast'
import type { RootState } from '../../store'
import { selectDiscount } from '../../store/selectors/prices'
import type { Cart, Discount, Order } from '../schema'

export type Preset = Discount & { coupon_id: string; code: string }

/** A discount without a code can't be given. */
export function findPreset(asked: RootState, couponId: string | null): Preset | null {
  const discount = selectDiscount(asked, couponId)
  return discount?.code ? (discount as Preset) : null
}

/** Every preset is counted by the server unless its limit is switched off. */
export const isCounted = ({ coupon_limit }: Preset): boolean => coupon_limit?.enabled !== 0

export function applyToCart({ token }: Cart, { code }: Preset, { realmReducer }: RootState): Promise<boolean> {
  return ask(
    AppConstants.presetDiscountApiFromCart,
    {
      cart_token: token,
      customer_address: '',
      customer_location: '',
      ot: '0',
      coupon_name: code,
      restaurant_id: realmReducer.restaurantDetail?.id,
      source: 'MM',
    },
    string('invalidCouponCode'),
  )
}

export function applyToOrder(order: Order, { code }: Preset, { user, realmReducer }: RootState): Promise<boolean> {
  return ask(AppConstants.presetDiscountApi, {
    token: user.loggedInToken,
    order_id: order.order_id,
    coupon_name: code,
    restaurant_id: realmReducer.restaurantDetail?.id,
    source: 'MM',
  })
}

export function removeFromOrder({ order_id }: Order, { user }: RootState): Promise<boolean> {
  return ask(AppConstants.presetDiscountApi, {
    token: user.loggedInToken,
    order_id,
    type: 'per',
    amount: '0',
    action: 'remove',
  })
}

/**
 * Whether the server agrees. Its words, or those of a failure, are shown by the request; `refusal` stands in when it
 * refuses without a word.
 */
async function ask(address: string, fields: Record<string, string | null | undefined>, refusal = ''): Promise<boolean> {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value ?? '')
  const { data } = await apisRequest(address, form, true, { 'content-type': 'multipart/form-data' })
  const isAccepted = Number(data.status) === 1
  if (refusal && !isAccepted && !data.message) showToast(refusal)
  return isAccepted
}
