import { StyleSheet } from 'react-native'
import { Colors, u } from '../../common/theme'
import { string } from '../../i18n'
import { useAppSelector } from '../../store'
import { selectCurrency } from '../../store/selectors/restaurant'
import { Button, Field, MoneyField, Popup, Section } from '../../ui'
import { paymentTurn } from '../onlinePayments'
import { selectSettlement } from '../settlement'
import { useFigures } from '../useFigures'
import { useAmountField } from './useAmountField'
import { useOnePayment } from './useOnePayment'
import { useStateWhile } from './useStateWhile'

/**
 * Records money that a card machine or an app outside the system has taken. What was typed outlasts its closing, as
 * staff who took the wrong tile go on with the right one.
 */
export function PaymentCardPopup() {
  const currency = useAppSelector(selectCurrency)
  const isOpen = useAppSelector(({ popup }) => popup.paymentCardPopupVisible)
  const method = useAppSelector(({ dashboard }) => dashboard.paymentMethod)
  const isGuest = useAppSelector((state) => selectSettlement(state).kind === 'guest')
  const { due, dueAtOpening, news, isBusy, pay, close } = useOnePayment('paymentCardPopupVisible')
  // Staff can take less than the whole bill, and may have named that sum; a guest pays their share as it is.
  const { text, amount, onChangeText } = useAmountField(isGuest ? due : dueAtOpening)
  const figures = useFigures()
  const [reference, setReference] = useStateWhile<string>(useAppSelector(paymentTurn))
  if (!isOpen || !method) return null

  const isReady = amount > 0 && (isGuest ? amount === due : amount <= due)
  const onPayHandler = () => isReady && void pay({ method, amount, transactionId: reference?.trim() || null })
  const title = `${string('pay')} ${currency} ${text}`

  return (
    <Popup
      title={method.name ?? ''}
      header={{ subHeading: news ?? undefined, subHeadingStyle: styles.news, style: styles.header }}
      width={560}
      onClose={close}
      footer={<Button main grow title={title} disabled={!isReady} busy={isBusy} onPress={onPayHandler} />}
    >
      <Section gap={20}>
        <MoneyField
          amount
          label={string('amount')}
          placeholder={string('amount')}
          unit={currency}
          value={text}
          editable={!isGuest}
          error={text === '' || amount > due ? string('typeAmountUpTo', { most: figures(due) }) : undefined}
          onChangeText={onChangeText}
        />
        <Field
          label={string('transactionId')}
          placeholder={string('optionalMsg')}
          value={reference ?? ''}
          onChangeText={setReference}
        />
      </Section>
    </Popup>
  )
}

const styles = StyleSheet.create({
  // High enough for both lines, so that nothing moves when the second comes.
  header: { minHeight: u(72) },
  news: { color: Colors.amberInk },
})
