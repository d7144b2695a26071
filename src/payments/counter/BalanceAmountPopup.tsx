/*
 * Shows the difference between the cash in hand and the sum due, and stores the payment when its
 * button is pressed. It works out the cash from the `cashRemaining` that `offerCash` left in the
 * store, and `useOnePayment` supplies the live due, the notice of a changed bill and the guard
 * against a second press.
 */
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { roundUptoN } from '../../common/money'
import { Colors, u } from '../../common/theme'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { useMoney } from '../../shared/useMoney'
import { useAppStore } from '../../store'
import { selectIsCashierClosed } from '../../store/selectors/cashiers'
import { Button, Column, Figure, gutter, MyAppText, Popup, PopupHeading } from '../../ui'
import { cashMethod } from '../paymentRecords'
import { useOnePayment } from './useOnePayment'

/**
 * `tone` also picks the colour of the closing cross from `Colors`, so it has to be a key there as
 * well.
 */
const faces = {
  change: { fill: Colors.danger, tone: 'white', heading: 'returnBalAmt', text: 'returnAmtToCustomer' },
  rest: { fill: Colors.green, tone: 'ink', heading: 'collectBalAmt', text: 'collectAmtFromCustomer' },
} as const

/** The change to give for a guest's cash, or what is still missing; its button records the payment. */
export function BalanceAmountPopup() {
  const store = useAppStore()
  const money = useMoney()
  const { due, news, isBusy, pay, close } = useOnePayment('balanceAmountVisible')
  // The cash in hand stays the same when another till changes the bill meanwhile; the change follows.
  const [amount] = useState(() => roundUptoN(due - (store.getState().dashboard.cashRemaining ?? 0)))
  // Say 42 is due and the guest hands over 50: `cashRemaining` is -8, `amount` is 42 + 8 = 50, and
  // 8 is shown as change. If the bill then grows to 55, 5 is left to collect. Exactly 0 takes the
  // `change` face.
  const remaining = roundUptoN(due - amount)
  const { fill, tone, heading, text } = faces[remaining > 0 ? 'rest' : 'change']

  // The cashier may have been closed since the popup opened, so this is checked again at the
  // press. The payment carries the full cash handed over, not the sum less the change.
  const doneHandler = () => {
    if (selectIsCashierClosed(store.getState())) showToast(string('openCashierFirst'))
    else void pay({ method: cashMethod, amount })
  }

  return (
    <Popup width={560} onClose={close} crossColor={Colors[tone]}>
      <View style={[styles.band, { backgroundColor: fill }]}>
        <Figure size={64} align="center" tone={tone}>
          {money(Math.abs(remaining))}
        </Figure>
      </View>
      <Column gap={4} style={styles.words}>
        <PopupHeading>{string(heading)}</PopupHeading>
        <MyAppText center size={16} weight={news ? 'bold' : undefined} tone={news ? 'amber' : 'quiet'}>
          {news ?? string(text)}
        </MyAppText>
        <Button main title={string('saveAndNext')} busy={isBusy} onPress={doneHandler} style={styles.button} />
      </Column>
    </Popup>
  )
}

const styles = StyleSheet.create({
  band: { height: u(160), justifyContent: 'center', paddingHorizontal: gutter },
  words: { paddingHorizontal: gutter, paddingVertical: u(24) },
  button: { marginTop: u(28) },
})
