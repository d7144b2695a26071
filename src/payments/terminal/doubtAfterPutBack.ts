import { showTerminalPayment } from '../../orders/terminal/terminalPayment'
import { doubtPayments, getPaymentInfoObject } from '../../shared/cardTerminalPayments'
import { follow, type AppStore } from '../../store'
import { setCalledOff } from './terminalActions'

/**
 * When an old copy of the server's data was put back, the server may have forgotten what the card terminal asks for. The
 * countdown ends, and staff are told to look at the terminal.
 */
export const doubtAfterPutBack = (store: AppStore): (() => void) =>
  follow(
    store,
    ({ dashboard }) => [dashboard.serverPutBackAt],
    ([putBackAt]) => {
      if (putBackAt) void doubt(store, putBackAt)
    },
  )

async function doubt({ dispatch, getState }: AppStore, putBackAt: number): Promise<void> {
  setCalledOff(dispatch, false)
  await doubtPayments(putBackAt)
  setCalledOff(dispatch, true)
  const { payments, popup } = getState()
  const shown = popup.openPineLabTerminalVisible && payments.selectedPineLabPaymentObj
  const payment = shown && (await getPaymentInfoObject(shown.orderId))
  if (payment && payment.isInDoubt) showTerminalPayment(dispatch, payment, 'over')
}
