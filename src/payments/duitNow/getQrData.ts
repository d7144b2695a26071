/*
 * Builds a request from the current settlement, sends it to the payment service and reduces the
 * reply to the code's text or null.
 */
import { AppConstants } from '../../common/appConstants'
import { apisRequest } from '../../net'
import { reportFailure } from '../../platform/reportFailure'
import type { RootState } from '../../store'
import { ordersToPay, selectSettlement } from '../settlement'

interface DuitNowReply {
  data: { qr_data?: string; data?: { qr_data?: string } }
}

interface DuitNowInitiateRequest extends ReturnType<typeof ordersToPay> {
  country_code?: string | null
  redeem_amount: 0
  payment_channel: string
  payment_gateway: string
  origin: 'pos'
  restaurant_id?: string | null
}

/** Asks for a DuitNow code for what is being settled. Gives its text, or nothing when the service made none. */
export async function getQrData(state: RootState): Promise<string | null> {
  const settlement = selectSettlement(state)
  const restaurant = state.realmReducer.restaurantDetail
  // The first order's country code wins. The restaurant's steps in when that is null or undefined,
  // or when the settlement has no orders.
  const request: DuitNowInitiateRequest = {
    ...ordersToPay(settlement),
    country_code: settlement.orders[0]?.country_code ?? restaurant?.country_code,
    redeem_amount: 0,
    payment_channel: AppConstants.duit_channel_id,
    payment_gateway: 'razerpay',
    origin: 'pos',
    restaurant_id: restaurant?.id,
  }
  const { status, data: reply } = await apisRequest<DuitNowReply>(AppConstants.duitPaymentInitiateApi, request)
  // The text is accepted at either of two depths, the deeper one first. An empty text at the
  // deeper place still counts as found, and then fails the check below.
  const qrData = reply?.data?.data?.qr_data ?? reply?.data?.qr_data
  if (status === 201 && typeof qrData === 'string' && qrData.trim()) return qrData
  reportFailure('getQrData', new Error(`API request failed in getQrData ${status}`))
  return null
}
