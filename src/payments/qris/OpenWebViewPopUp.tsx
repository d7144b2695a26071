import { string } from '../../i18n'
import { reportFailure } from '../../platform/reportFailure'
import { WebFrame } from '../../platform/WebFrame'
import { useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Popup } from '../../ui'
import { useQrisWatch } from '../onlinePayments'

/** The payment service's own page, on which the guest pays by QRIS. */
export function OpenWebViewPopUp() {
  const dispatch = useAppDispatch()
  const { url, invoiceNumber } = useAppSelector(({ payments }) => payments.qrisPage)
  useQrisWatch(invoiceNumber)

  const title = string('onlineQRIS')
  const exitHandler = () => dispatch(setPopupVisible('openWebviewPopupVisible', false))
  return (
    <Popup title={title} width={1152} height={740} scrolls={false} onClose={exitHandler}>
      <WebFrame key={url} url={url} title={title} onError={(error) => reportFailure('The QRIS page failed', error)} />
    </Popup>
  )
}
