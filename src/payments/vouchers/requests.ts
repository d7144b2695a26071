import { isAxiosError } from 'axios'
import { AppConstants } from '../../common/appConstants'
import { reportOf } from '../../common/failure'
import { log } from '../../common/log'
import { string, type TextKey } from '../../i18n'
import { apiClient, apisRequestGet } from '../../net'
import { showToast } from '../../platform/toast'
import { ActionTypes, type AppStore, type RootState, type VoucherListEntry } from '../../store'
import { selectSettlement } from '../settlement'

/** Fetches the vouchers that the head office has issued; when that fails, those known so far stay. */
export async function availableVouchersFromApi({ dispatch, getState }: AppStore): Promise<void> {
  const { loggedInHQ_ID, loggedInUser_Details } = getState().user
  const address = `${AppConstants.voucherAvailable}${loggedInHQ_ID}/restaurants/${loggedInUser_Details?.restaurant_id}`
  const { data: reply } = await apisRequestGet<{ data: VoucherListEntry[] }>(address)
  if (Number(reply?.statusCode) !== 200 || !Array.isArray(reply.data)) return
  dispatch({ type: ActionTypes.SET_VOUCHER_DATA, payload: reply.data })
}

interface VoucherApplyRequest {
  restaurant_id?: string | number
  order_id: string
  code: string
  title?: string
  token: string
}

/** The server redeems the code and records the payment itself. Answers with the reason when it didn't. */
export async function applyVoucher(state: RootState, code: string): Promise<TextKey | null> {
  const { user, payments } = state
  const request: VoucherApplyRequest = {
    restaurant_id: user.loggedInUser_Details?.restaurant_id,
    order_id: selectSettlement(state).orderIds[0],
    code,
    title: payments.selectedVoucher?.title,
    token: user.loggedInToken,
  }
  try {
    const { data: reply } = await apiClient.post(AppConstants.applyVoucherURL, request)
    return Number(reply?.status) === 1 ? null : 'somethingWentWrong'
  } catch (failure) {
    // The failure itself holds the request, and with it the token.
    log('The voucher was not applied', reportOf(failure))
    const response = isAxiosError(failure) ? failure.response : undefined
    // The voucher may be good, or even redeemed by now: staff must know that nobody has answered.
    if (!response) showToast(string('noInternetConnectionSubText'))
    return getErrorMessage(response?.data)
  }
}

const refusals = [
  { error: AppConstants.kNotFound, message: 'voucherDoesNotExists', shown: 'enterValidVoucherCode' },
  { error: AppConstants.kBadRequest, message: 'voucherLimitExceeded', shown: 'voucherCodeNoLongerAvailable' },
] as const

function getErrorMessage(reply: { error?: string; message?: string } | null | undefined): TextKey {
  const known = refusals.find(({ error, message }) => error === reply?.error && string(message) === reply.message)
  return known?.shown ?? 'conditionsNotSatisfied'
}
