/*
 * Shows the payment state as a coloured badge that opens a popup for the order when pressed. The
 * state alone drives everything: it is the key of the text, picks the row of colours in looks and
 * decides whether the badge can be pressed.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, touch, u } from '../../common/theme'
import { openPopup } from '../../shared/openPopup'
import { useAppStore } from '../../store'
import { Icon, MyAppText, toneColors, Touchable, useString } from '../../ui'
import type { PaymentState } from '../paymentState'

interface PaymentStatusDetailProps {
  orderId: string | null
  paymentStatusType: PaymentState
}

/** How far the bill is paid. Once somebody has tried to pay, it leads to the attempts. */
export function PaymentStatusDetail({ orderId, paymentStatusType }: PaymentStatusDetailProps) {
  const string = useString()
  const store = useAppStore()
  // The table stands further down, which works because it is read only on rendering, after the
  // module has loaded.
  const { tone, frame, fill, disc } = looks[paymentStatusType]
  // Unpaid is the one state that cannot be pressed, and its disc of null leaves out the arrow, so
  // the two have to change together.
  return (
    <Touchable
      disabled={paymentStatusType === 'unpaid'}
      onPress={() => openPopup(store, 'paymentStatusDetailPopupVisible', { orderId })}
      style={[styles.badge, { borderColor: frame, backgroundColor: fill }]}
    >
      <View>
        <MyAppText size={14} weight="bold" tone={tone}>
          {string(paymentStatusType)}
        </MyAppText>
        <MyAppText size={11} tone="quiet">
          {string('paymentStatus')}
        </MyAppText>
      </View>
      {disc && (
        <View style={[styles.disc, { backgroundColor: disc }]}>
          <Icon name="right" size={u(16)} color={toneColors[tone]} />
        </View>
      )}
    </Touchable>
  )
}

/**
 * A new payment state needs a row here, or there is nothing to take the colours from. The const
 * assertion keeps each tone a literal, which also serves as key into toneColors.
 */
const looks = {
  paid: { tone: 'green', frame: Colors.success, fill: Colors.paymentStatusLightGreen, disc: Colors.lightGreenColor },
  partiallyPaid: { tone: 'amber', frame: Colors.amber, fill: Colors.amberTint, disc: Colors.orangeCircleColor },
  failed: { tone: 'red', frame: Colors.paymentStatusRedDark, fill: Colors.redTint, disc: Colors.lightRedColor },
  unpaid: { tone: 'amber', frame: Colors.paymentStatusYellowDark, fill: Colors.paymentStatusLightYellow, disc: null },
} as const

const styles = StyleSheet.create({
  badge: {
    height: touch(44),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(4),
    paddingHorizontal: u(8),
    borderWidth: 1,
    borderRadius: u(4),
  },
  disc: { padding: u(2), marginRight: -u(4), borderRadius: 999 },
})
