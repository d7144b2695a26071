import { useEffect, useEffectEvent, useState } from 'react'
import { Colors } from '../../common/theme'
import { string } from '../../i18n'
import { reportFailure } from '../../platform/reportFailure'
import { showToast } from '../../platform/toast'
import { WebFrame } from '../../platform/WebFrame'
import { useAppSelector, useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Popup } from '../../ui'
import { useCodeDoubt, useQrisWatch } from '../onlinePayments'
import { selectSettlement } from '../settlement'
import { generateQrisPaymentLink } from './generateQrisPaymentLink'

/** The payment service's own page, on which the guest pays by QRIS. */
export function OpenWebViewPopUp() {
  const store = useAppStore()
  const { url, invoiceNumber } = useAppSelector(({ payments }) => payments.qrisPage)
  useQrisWatch(invoiceNumber)
  const header = { subHeading: useCodeDoubt(), subHeadingStyle: { color: Colors.amberInk } }

  const title = string('onlineQRIS')
  const exitHandler = () => store.dispatch(setPopupVisible('openWebviewPopupVisible', false))

  // The page asks for a fixed amount, and another till may have been paid or have ended one of merged orders since. A
  // server that was put back to an old copy of its data has forgotten the page.
  const due = useAppSelector((state) => selectSettlement(state).due)
  const putBackAt = useAppSelector(({ dashboard }) => dashboard.serverPutBackAt)
  const [askedFor] = useState({ due, putBackAt })
  const askAnew = useEffectEvent(() => {
    if (!store.getState().popup.openWebviewPopupVisible) return
    exitHandler()
    if (due === 0) return
    if (due !== askedFor.due) showToast(string('billHasChanged'))
    void generateQrisPaymentLink(store)
  })
  useEffect(() => {
    if (due !== askedFor.due || putBackAt !== askedFor.putBackAt) askAnew()
  }, [due, putBackAt, askedFor])

  return (
    <Popup title={title} header={header} width={1152} height={740} scrolls={false} onClose={exitHandler}>
      <WebFrame key={url} url={url} title={title} onError={(error) => reportFailure('The QRIS page failed', error)} />
    </Popup>
  )
}
