/*
 * Shows a payment state as a coloured capsule, with the state's own name as the key of its title;
 * only `paid` is drawn solid.
 */
import type { StyleProp, ViewStyle } from 'react-native'
import { Capsule, useString } from '../ui'
import type { PaymentState } from './paymentState'

export function PaymentCapsule({ state, style }: { state: PaymentState; style?: StyleProp<ViewStyle> }) {
  const string = useString()
  return <Capsule type={kinds[state]} title={string(state)} sideIcon="cash" solid={state === 'paid'} style={style} />
}

const kinds = { paid: 'success', partiallyPaid: 'warning', failed: 'danger', unpaid: 'danger' }
