import { useState } from 'react'
import { emailValidation } from '../../common/fieldMessages'
import { deletionRefusal } from '../../common/orderEnding'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Field, MyAppText, Question } from '../../ui'
import { sendEmailViaAPI } from '../requests'

/** Sends the invoice of the order that it was opened for to an address that staff type. */
export function EmailPopup() {
  const { getState, dispatch } = useAppStore()
  const { order } = usePopupOrder('emailPopupVisible')
  const [email, setEmail] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [isSending, setSending] = useState(false)
  const refusal = deletionRefusal(order)
  const close = () => dispatch(setPopupVisible('emailPopupVisible', false))

  const type = (text: string) => {
    setEmail(text)
    if (text) emailValidation(text, setError)
    else setError(null)
  }
  const sendBtnHandler = async () => {
    if (isSending || error || refusal) return
    if (!getState().user.netStatus) return showToast(string('noInternetConnectionSubText'))
    if (!email) return showToast(string('pleaseEnterEmailAddress'))
    setSending(true)
    const message = await sendEmailViaAPI({ email: email.trim(), order_id: order?.order_id ?? null })
    setSending(false)
    if (message === null) return showToast(string('somethingWentWrong'))
    if (message) showToast(message)
    close()
  }

  return (
    <Question
      icon="mail"
      heading={string('emailInvoice')}
      text={string('enterEmailOfUser')}
      onClose={close}
      footer={
        <Button
          main
          grow
          title={string(refusal ?? 'send')}
          disabled={error !== null || refusal !== null}
          busy={isSending}
          onPress={sendBtnHandler}
        />
      }
    >
      <MyAppText center size={14} tone="quiet">
        {order && `${string('invoiceNoLabel')}: #${order.order_no}`}
      </MyAppText>
      <Field
        autoFocus
        inputMode="email"
        placeholder={string('enterEmail')}
        value={email}
        error={error}
        onChangeText={type}
        onSubmitEditing={sendBtnHandler}
      />
    </Question>
  )
}
