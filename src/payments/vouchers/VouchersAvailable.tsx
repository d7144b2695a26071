/*
 * Fetches the vouchers on mount and draws a tile for each; a press stores the chosen one, whose
 * title heads the popup for the code. The outcome returns by way of the received payments: when
 * their number changes, the popup closes, and a voucher payment with the stored code also calls
 * `onClose`.
 */
import { TicketPercent } from 'lucide-react'
import { useEffect, useEffectEvent, useRef } from 'react'
import { AppConstants } from '../../common/appConstants'
import { isTablet } from '../../common/theme'
import { string } from '../../i18n'
import { ActionTypes, useAppSelector, useAppStore, type VoucherListEntry } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Grid, NoItemsFound } from '../../ui'
import { Tile } from '../methods/CardContainer'
import { Sign } from '../methods/PaymentModeRow'
import { receivedPayments } from '../onlinePayments'
import { availableVouchersFromApi } from './requests'

export const voucherSign = { icon: TicketPercent, color: '#b8770f' }

/** The restaurant's vouchers as tiles, until the payment of one of them stands on the bill. */
export function VouchersAvailable({ onClose }: { onClose(): void }) {
  const store = useAppStore()
  const voucherData = useAppSelector(({ payments }) => payments.voucherData)
  useEffect(() => void availableVouchersFromApi(store), [store])
  useArrival(onClose)

  const choose = (voucher: VoucherListEntry) => {
    store.dispatch({ type: ActionTypes.SET_SELECTED_VOUCHER, payload: voucher })
    store.dispatch(setPopupVisible('voucherVisible', true))
  }
  // Only a list that has arrived empty says that there are no vouchers. Before the first answer
  // there is no list, and the grid stays blank.
  if (voucherData?.length === 0) {
    return <NoItemsFound title={string('noVouchersAvailable')} subTitle={string('oopsNoVouchers')} />
  }
  return (
    <Grid columns={isTablet ? 4 : 3} gap={isTablet ? 12 : 8}>
      {voucherData?.map((voucher, position) => (
        <Tile key={position} name={voucher.title} onPress={() => choose(voucher)}>
          <Sign {...voucherSign} size={40} />
        </Tile>
      ))}
    </Grid>
  )
}

/** Any new payment changes what is due and ends the typing of a code; that of the code itself also ends the view. */
function useArrival(onRedeemed: () => void): void {
  const { dispatch, getState } = useAppStore()
  const count = useAppSelector((state) => receivedPayments(state).length)
  // Starts at the present number, so payments received before the view opened don't count as
  // arrivals.
  const known = useRef(count)
  const onChange = useEffectEvent(() => {
    dispatch(setPopupVisible('voucherVisible', false))
    const isRedeemed = receivedPayments(getState()).some(
      ({ payment_channel, code }) =>
        payment_channel === AppConstants.kOfflineVoucher && code === getState().payments.voucherCode,
    )
    if (isRedeemed) onRedeemed()
  })
  useEffect(() => {
    // A rise from 2 to 3 runs `onChange` once, and so does a fall from 3 to 2; the first run finds
    // both equal.
    if (count !== known.current) onChange()
    known.current = count
  }, [count])
}
