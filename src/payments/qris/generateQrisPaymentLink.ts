import { AppConstants } from '../../common/appConstants'
import { untilServerKnows } from '../../database'
import { apisRequest, tellRefusal } from '../../net'
import { ActionTypes, type AppStore, type RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { ordersToPay, selectSettlement } from '../settlement'

interface QrisReply {
  http: { code: number | string }
  data: { payment_page_url?: string; req?: { order?: { invoice_number?: string } } }
}

const lastAsked = new WeakMap<AppStore, symbol>()

/**
 * Asks for a page on which the guest pays by QRIS what is being settled, and opens it. The service cancels a page once
 * it is asked for another, so only the last question's answer counts, in whatever order they come.
 */
export async function generateQrisPaymentLink(store: AppStore): Promise<void> {
  const { dispatch, getState } = store
  const asked = getState()
  const question = Symbol('QRIS page')
  lastAsked.set(store, question)
  if (!(await untilServerKnows(store, () => lastAsked.get(store) === question))) return
  const { data: reply } = await apisRequest<QrisReply>(AppConstants.qrisPaymentInitiateApi, {
    country_code: asked.realmReducer.restaurantDetail?.country_code,
    ...ordersToPay(selectSettlement(asked)),
    origin: 'pos',
    payment_channel: AppConstants.kQris,
    payment_gateway: 'doku',
    payment_process: 'checkout',
    redirect_url: '',
  })
  if (lastAsked.get(store) !== question) return
  const url = reply?.data?.payment_page_url
  if (Number(reply.http?.code) !== 201 || !url) return tellRefusal(reply)
  // Staff may have taken cash meanwhile, or stand before another guest's bill.
  if (debtOf(getState()) !== debtOf(asked)) return

  const invoiceNumber = reply.data?.req?.order?.invoice_number ?? ''
  dispatch({ type: ActionTypes.SET_QRIS_PAGE, payload: { url, invoiceNumber } })
  dispatch(setPopupVisible('openWebviewPopupVisible', true))
}

function debtOf(state: RootState): string {
  const { orderIds, guestId, due } = selectSettlement(state)
  return JSON.stringify([state.sideMenu.currentScreen, orderIds, guestId, due])
}
