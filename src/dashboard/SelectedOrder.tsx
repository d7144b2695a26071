import { ReceiptText } from 'lucide-react'
import { Activity, memo, useMemo } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, u } from '../common/theme'
import type { Bill, Order } from '../database/schema'
import { useZeroStepOrdering } from '../orders/actions/useZeroStepOrdering'
import { OrderDetails } from '../orders/OrderDetails'
import { useBackPress } from '../platform/backPress'
import { useAfterPaint } from '../platform/useAfterPaint'
import { useAppDispatch, useAppSelector } from '../store'
import { setPopupVisible } from '../store/popup'
import { Disc } from '../ui'
import { selectOrderBook } from './selectors'

interface OrderBesideProps {
  isTapped: boolean
  /** The order on whose card a finger lies. Its panel is made out of sight before the finger lifts. */
  touchedId: string | null
}

/** On a tablet the selected order stands beside the list. */
export const OrderBeside = memo(function OrderBeside({ isTapped, touchedId }: OrderBesideProps) {
  const selected = useSelectedRecords()
  // Nobody waits for an order that was selected by itself: the counts have a frame, then the list, then its panel.
  const settled = useAfterPaint(useAfterPaint(selected))
  const isDue = isTapped || settled.order?._id === selected.order?._id
  const shown = isDue ? selected : settled
  const touched = {
    order: useAppSelector((state) => selectOrderBook(state).orders.get(touchedId)),
    bill: useAppSelector((state) => selectOrderBook(state).bills.get(touchedId)),
  }
  const panels = touched.order && touched.order._id !== shown.order?._id ? [shown, touched] : [shown]
  return (
    <View style={styles.beside}>
      {panels.map((records) => (
        <Activity key={records.order?._id ?? 'none'} mode={records === shown ? 'visible' : 'hidden'}>
          <Panel {...records} />
        </Activity>
      ))}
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
  const selected = useSelectedRecords()
  return (
    <View style={styles.over}>
      <Panel {...selected} onBack={leave} />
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

function Panel({ order, bill, onBack }: ReturnType<typeof useSelectedRecords> & { onBack?(): void }) {
  if (order && bill) return <OrderDetails orderDetailObj={order} orderBillingObj={bill} onBack={onBack} />
  return (
    <View style={styles.none}>
      <Disc icon={ReceiptText} tone="quiet" size={128} />
    </View>
  )
}

function useSelectedRecords() {
  const order = useAppSelector(({ dashboard }) => dashboard.selectedOrderDetail)
  const bill = useAppSelector(({ dashboard }) => dashboard.selectedOrderBill)
  return useMemo(() => ({ order, bill }), [order, bill])
}

const styles = StyleSheet.create({
  beside: {
    width: u(360),
    borderLeftWidth: 1,
    borderLeftColor: Colors.line,
    backgroundColor: Colors.white,
    // Another order is laid out and painted without a look at the list.
    ...({ contain: 'strict', willChange: 'transform' } as object),
  },
  over: { ...StyleSheet.absoluteFill, backgroundColor: Colors.white },
  none: { flex: 1, alignItems: 'center', justifyContent: 'center' },
})
