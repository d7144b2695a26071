/*
 * Offers the reprints of one order. The bill and the master list are checked against their printer
 * and go straight to print, while a counter's docket is written to the database as owed. A press
 * on any of them is throttled, and a printer known to be away leads to a warning instead. The
 * order's state decides what is offered: one refusal disables the footer buttons, another hides
 * the batches.
 */
import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { changeRefusal, deletionRefusal } from '../../common/orderEnding'
import { u } from '../../common/theme'
import { owePrint, useRealm } from '../../database'
import type { Order } from '../../database/schema'
import { showToast } from '../../platform/toast'
import { usePrint } from '../../print'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useThrottle } from '../../shared/useThrottle'
import { useAppSelector, useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectHasPrinters } from '../../store/selectors/printers'
import { Button, Column, gutter, MyAppText, Popup, useString } from '../../ui'
import { mayPrintAt } from '../mayPrintAt'
import { PrinterNotConnectedRow, tellNotConnected, useConnectionWarning } from '../PrinterNotConnectedRow'
import { StatusCard } from '../StatusCard'
import {
  getIpOfSpecificCounter,
  getPrintingPopUpKitchenCounterMapping,
  isAllowToPrintMasterList,
  printerFor,
} from './orderPrinters'

/**
 * Milliseconds. Each button has a throttle of its own, so printing the bill doesn't hold back the
 * list or a docket.
 */
const betweenPrints = 5000

/** Prints an order's slips again: the docket of one counter and round, its bill, its master list. */
export function PrinterStatusOrderPopup() {
  const string = useString()
  const store = useAppStore()
  const print = usePrint()
  const { order } = usePopupOrder('orderPrintingStatusVisible')
  const hasMasterList = useAppSelector(isAllowToPrintMasterList)
  // Null means that printing is allowed. Otherwise it is a text key, which disables both footer
  // buttons and replaces the title of the bill button as the reason.
  const refusal = deletionRefusal(order)

  // An address that can't print ends the matter with a warning. An empty address skips that check:
  // the print is still requested, and if the device has printers, a toast asks for the receipt
  // printer to be set.
  const printWhole = (kind: 'finalBill' | 'masterOrderList') => {
    const state = store.getState()
    const address = printerFor(state, kind)
    if (address && !mayPrintAt(state, address)) return tellNotConnected(state, address)
    if (order) void print({ kind, order })
    if (!address && selectHasPrinters(state)) showToast(string('updateBillReceiptIp'))
  }
  const printBill = useThrottle(() => printWhole('finalBill'), betweenPrints, { trailing: true })
  const printList = useThrottle(() => printWhole('masterOrderList'), betweenPrints)

  return (
    <Popup
      width={720}
      title={string('orderPrintingStatus')}
      onClose={() => store.dispatch(setPopupVisible('orderPrintingStatusVisible', false))}
      footer={
        <>
          {hasMasterList && (
            <Button
              main
              grow
              kind="outline"
              title={string('printMasterOrderList')}
              disabled={refusal !== null}
              onPress={printList}
            />
          )}
          <Button
            main
            grow
            title={string(refusal ?? 'printFinalBill')}
            disabled={refusal !== null}
            onPress={printBill}
          />
        </>
      }
    >
      {order && !changeRefusal(order) && <Batches order={order} />}
    </Popup>
  )
}

/**
 * Mounted once there is an order that may still be changed, so the rounds below can be worked out
 * without a null check.
 */
function Batches({ order }: { order: Order }) {
  const string = useString()
  const store = useAppStore()
  // As they were at the opening: no row moves under a finger.
  const [batches] = useState(() => getPrintingPopUpKitchenCounterMapping(store.getState(), order))
  // The heading counts positions, not round numbers: rounds 1 and 3 read as batches 1 and 2. The
  // row still gets the real itr, since the docket is looked up by that.
  return (
    <Column gap={16} style={styles.batches}>
      {batches.map(({ itr, data }, position) => (
        <Column key={itr} role="list" gap={8}>
          <MyAppText size={16} weight="bold" tone="ink">{`${string('batch')} ${position + 1}`}</MyAppText>
          {data.map(({ counter_id: id, counter_name }) => (
            <PrinterStatusOrderRow key={id} order={order} itr={itr} counterId={id} counterName={counter_name} />
          ))}
        </Column>
      ))}
    </Column>
  )
}

/**
 * The counter id may be 'default', which stands for dishes without a counter. The itr is the
 * round's own number, not the one in the heading.
 */
interface RowProps {
  order: Order
  itr: number
  counterId: string
  counterName: string
}

function PrinterStatusOrderRow({ order, itr, counterId, counterName }: RowProps) {
  const string = useString()
  const realm = useRealm()
  const printerIp = useAppSelector((state) => getIpOfSpecificCounter(state, counterId))
  // With an empty address this is true just when there are no printers at all, so a counter
  // without a printer shows as failing beside others that have one.
  const isConnected = useAppSelector((state) => mayPrintAt(state, printerIp))
  const [isWarning, warn] = useConnectionWarning()
  const staffName = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  // Nothing is sent to a printer here. The docket is recorded as owed inside a write transaction,
  // together with the name of the staff member if one is known.
  const print = () =>
    realm.write((edit) => owePrint(edit, order, { kind: 'counterReceipt', itr, counterId, staffName }))
  const onClickPrintManually = useThrottle(print, betweenPrints)

  // The check stands outside the throttle, so a warning comes at once and doesn't use up the wait
  // for the next print.
  const onClickPrintManuallyCheck = () => (isConnected ? onClickPrintManually() : warn(printerIp))
  const button = (
    <Button kind="outline" title={string('print')} onPress={onClickPrintManuallyCheck} style={styles.print} />
  )
  return (
    <StatusCard state={isConnected ? 'fine' : 'failing'} action={isWarning ? <PrinterNotConnectedRow /> : button}>
      <MyAppText size={18} weight="bold" tone="ink">
        {counterName}
      </MyAppText>
    </StatusCard>
  )
}

const styles = StyleSheet.create({
  batches: { paddingHorizontal: gutter, paddingVertical: u(16) },
  print: { minWidth: u(96) },
})
