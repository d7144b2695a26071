import { Store } from 'lucide-react'
import { string } from '../../i18n'
import { useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Question } from '../../ui'

/** Where each billing counter has its own drawer, a device that belongs to none can't handle cash. */
export function BillCounterAlertPopup() {
  const dispatch = useAppDispatch()
  const close = () => dispatch(setPopupVisible('billCounterAlertVisible', false))
  return (
    <Question
      icon={Store}
      heading={string('setBillingCounter')}
      text={string('noCashDrawerAndRecieptPrinterMapped')}
      onClose={close}
      footer={<Button main grow title={string('AlertOKBtn')} onPress={close} />}
    />
  )
}
