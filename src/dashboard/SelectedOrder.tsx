import { ReceiptText } from 'lucide-react'
import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, u } from '../common/theme'
import type { Bill, Order } from '../database/schema'
import { useZeroStepOrdering } from '../orders/actions/useZeroStepOrdering'
import { OrderDetails } from '../orders/OrderDetails'
import { useBackPress } from '../platform/backPress'
import { useAppDispatch, useAppSelector } from '../store'
import { setPopupVisible } from '../store/popup'
import { Disc } from '../ui'

/** On a tablet the selected order stands beside the list. */
export const OrderBeside = memo(function OrderBeside() {
  return (
    <View style={styles.beside}>
      <SelectedOrder />
    </View>
  )
})

/** On a phone it lies over the list. */
export const OrderOver = memo(function OrderOver({ onBack }: { onBack(): void }) {
  const dispatch = useAppDispatch()
  const leave = () => {
    dispatch(setPopupVisible('declineVisible', false))
    onBack()
    return true
  }
  useBackPress(leave)
  return (
    <View style={styles.over}>
      <SelectedOrder onBack={leave} />
    </View>
  )
})

/** While a phone shows the list, a selected order that is paid still completes by itself, as it does in its panel. */
export const OrderOutOfSight = memo(function OrderOutOfSight() {
  const { order, bill } = useSelectedRecords()
  return order && bill && <ZeroStep order={order} bill={bill} />
})

function ZeroStep({ order, bill }: { order: Order; bill: Bill }) {
  useZeroStepOrdering(order, bill)
  return null
}

function SelectedOrder({ onBack }: { onBack?(): void }) {
  const { order, bill } = useSelectedRecords()
  if (order && bill) return <OrderDetails order={order} bill={bill} onBack={onBack} />
  return (
    <View style={styles.none}>
      <Disc icon={ReceiptText} tone="quiet" size={128} />
    </View>
  )
}

function useSelectedRecords() {
  const order = useAppSelector(({ dashboard }) => dashboard.selectedOrderDetail)
  const bill = useAppSelector(({ dashboard }) => dashboard.selectedOrderBill)
  return { order, bill }
}

const styles = StyleSheet.create({
  beside: { width: u(360), borderLeftWidth: 1, borderLeftColor: Colors.line, backgroundColor: Colors.white },
  over: { ...StyleSheet.absoluteFill, backgroundColor: Colors.white },
  none: { flex: 1, alignItems: 'center', justifyContent: 'center' },
})
