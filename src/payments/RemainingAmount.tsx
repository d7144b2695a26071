/*
 * Shows the sum that the current settlement still owes and the payments received towards it, with
 * buttons to print and to split the bill. The settlement is selected from the store, so a payment
 * or a changed bill appears here without the parent passing anything in. Printing hands over the
 * settlement as it was last drawn. Splitting either opens its own screen or raises a toast, whose
 * visibility is the only state held here.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { payerOf } from '../billing/splits'
import { isReceived } from '../common/orderStatus'
import { Colors, isTablet, touch, u } from '../common/theme'
import type { Payment } from '../database/schema'
import { string } from '../i18n'
import { openScreen, useAppSelector, useAppStore } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { Button, CustomToast, Figure, gutter, MyAppText, Row, Ruled } from '../ui'
import { useValueSince } from './counter/useDue'
import { paymentTurn } from './onlinePayments'
import { PaidBillRow } from './PaidBillRow'
import { printFinalBill } from './printBill'
import { isSettledAsWhole, selectSettlement, type Settlement } from './settlement'
import { useFigures } from './useFigures'

/** What is still due, and what has been paid so far: beside the ways to pay, or above them. */
export function RemainingAmount({ isBeside }: { isBeside: boolean }) {
  const store = useAppStore()
  const figures = useFigures()
  const settlement = useAppSelector(selectSettlement)
  const splitsBills = useAppSelector((state) => selectGlobalSettings(state)?.split_bill === 1)
  // Keeps the due as it stood when the value of `paymentTurn` last changed. If 50 was due and the
  // bill grows to 62 within the same turn, the two differ and the amber notice appears; with the
  // next turn 62 becomes the known sum and the notice goes.
  const dueBefore = useValueSince(useAppSelector(paymentTurn), settlement.due)
  const [isRefusing, setRefusing] = useState(false)

  const [bill] = settlement.bills
  const isPartlyPaid = bill !== undefined && isSettledAsWhole(bill)
  // The button is only dimmed for a bill that is settled as a whole, not disabled, because the
  // press must still arrive here to bring up the explanation. With no bill, or one whose `paid` is
  // null, a press does nothing; a `paid` of 0 is enough to open the screen.
  const splitBill = () => {
    if (isPartlyPaid) setRefusing(true)
    else if (bill?.paid != null) openScreen('SplitBillScreen')
  }

  return (
    <>
      <View style={[styles.panel, isBeside ? styles.beside : styles.above]}>
        <View style={styles.due}>
          <Figure size={isTablet ? 64 : 48} align="left">
            {figures(settlement.due)}
          </Figure>
          <MyAppText size={isTablet ? 18 : 16} tone="quiet">
            {string('amountRemaining')}
            {settlement.due !== dueBefore && <MyAppText tone="amber">{` · ${string('billHasChanged')}`}</MyAppText>}
          </MyAppText>
        </View>
        <Row gap={12} style={styles.buttons}>
          <Button
            grow
            kind="outline"
            title={string('printBill')}
            style={styles.button}
            onPress={() => printFinalBill(store, settlement)}
          />
          {splitsBills && settlement.kind === 'order' && (
            <Button
              grow
              kind="outline"
              title={string('splitBill')}
              dimmed={isPartlyPaid}
              style={styles.button}
              onPress={splitBill}
            />
          )}
        </Row>
        <ScrollView style={[styles.rows, !isBeside && styles.fewRows]}>
          <Ruled>
            {paidRows(settlement).map((payment) => (
              <PaidBillRow key={payment.payment_id} payment={payment} />
            ))}
          </Ruled>
        </ScrollView>
      </View>
      <CustomToast
        visible={isRefusing}
        setVisible={setRefusing}
        title={string('splitBillPartiallyError')}
        duration={3000}
        style={styles.toast}
      />
    </>
  )
}

/**
 * Merged bills list no payments at all. For a guest the list is narrowed to what that guest has
 * paid, and otherwise it holds the received payments of the bills, in the order in which the bills
 * hold them.
 */
function paidRows({ kind, bills, guestId }: Settlement): Payment[] {
  if (kind === 'merged') return []
  const received = bills.flatMap(({ payments }) => payments.filter(isReceived))
  return guestId ? received.filter((payment) => payerOf(payment) === guestId) : received
}

/**
 * Above the ways to pay, the list of payments is capped by `fewRows` and scrolls within that
 * height; beside them it has no such cap.
 */
const styles = StyleSheet.create({
  panel: { backgroundColor: Colors.white, borderColor: Colors.line },
  beside: { width: u(440), borderRightWidth: 1 },
  above: { borderBottomWidth: 1 },
  due: {
    alignItems: 'flex-start',
    justifyContent: 'center',
    paddingHorizontal: gutter,
    ...(isTablet ? { height: u(165), borderBottomWidth: 1, borderBottomColor: Colors.line } : { paddingTop: u(12) }),
  },
  buttons: { paddingHorizontal: gutter, paddingVertical: u(12) },
  button: { minHeight: touch(isTablet ? 56 : 48) },
  rows: { paddingHorizontal: gutter },
  fewRows: { maxHeight: touch(48) * 2.5 },
  toast: { left: 0, right: 0, maxWidth: u(isTablet ? 480 : 358), marginHorizontal: 'auto', pointerEvents: 'none' },
})
