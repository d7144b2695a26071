import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { refundsOfGuest } from '../../billing/refunds'
import { Colors, u } from '../../common/theme'
import type { Bill, Order } from '../../database/schema'
import { string } from '../../i18n'
import { useBackPress } from '../../platform/backPress'
import { usePrint } from '../../print'
import { StaffScreen } from '../../shared/StaffScreen'
import { useMoney } from '../../shared/useMoney'
import { ActionTypes, closeScreen, openScreen, useAppDispatch, useAppSelector, type PropsOf } from '../../store'
import { Button, CustomToast, Question } from '../../ui'
import { isSettledAsWhole, owedOn, selectSettlement } from '../settlement'
import { namesOf } from '../titles'
import { getTotalItems, hasNoDishes, moveAllItems, moveItem, shareOf, withNewGuest, type Card } from './cards'
import { CardShelf } from './CardShelf'
import { SplitBillCard } from './SplitBillCard'
import { SplitBillHeader } from './SplitBillHeader'
import { useSplit } from './useSplit'

/** Shares the dishes of the order that is being settled out among guests, who then pay one by one. */
export function SplitBillScreen({ componentId }: PropsOf<'SplitBillScreen'>) {
  const {
    orders: [order],
    bills: [bill],
    isPaid,
  } = useAppSelector(selectSettlement)
  const isGone = !order || !bill
  useEffect(() => {
    if (isGone) closeScreen(componentId)
  }, [isGone, componentId])

  const close = () => closeScreen(componentId)
  return (
    <StaffScreen>
      {!isGone &&
        (isSettledAsWhole(bill) ? (
          <SplitEnded bill={bill} onContinue={close} />
        ) : (
          <Split order={order} bill={bill} onClose={close} />
        ))}
      {isPaid && <AllPaid onContinue={close} />}
    </StaffScreen>
  )
}

/** Another till has taken a part of the whole bill, perhaps while staff here were sharing it out. */
function SplitEnded({ bill, onContinue }: { bill: Bill; onContinue(): void }) {
  const money = useMoney()
  return (
    <Question
      icon="info"
      heading={string('splitHasEnded')}
      text={string('restIsSettledAsWhole', { amount: money(owedOn(bill)) })}
      footer={<Button main grow title={string('continue')} onPress={onContinue} />}
    />
  )
}

function AllPaid({ onContinue }: { onContinue(): void }) {
  const [isTelling, setTelling] = useState(true)
  return (
    <>
      <View style={styles.foot}>
        <Button main title={string('continue')} onPress={onContinue} />
      </View>
      <CustomToast
        visible={isTelling}
        setVisible={setTelling}
        icon="done"
        title={string('allBillsPaid')}
        style={[styles.toast, styles.dark]}
      />
    </>
  )
}

function Split({ order, bill, onClose }: { order: Order; bill: Bill; onClose(): void }) {
  const dispatch = useAppDispatch()
  const print = usePrint()
  const { cards, saved, isEdited, edit, save } = useSplit(order, bill)
  // The arrow alone drops what hasn't been saved.
  useBackPress(() => isEdited)
  const [error, setError] = useState<string | null>(null)
  const chooseGuest = (payload: string | null) => dispatch({ type: ActionTypes.SET_GUEST_ID, payload })

  const backHandler = () => {
    chooseGuest(null)
    onClose()
  }
  const seated = cards.filter((card) => !hasNoDishes(bill, card))
  const saveHandler = () => {
    const hasEmptyCard = seated.some(({ items }) => items.length === 0)
    setError(hasEmptyCard ? string('emptySplitCartError') : null)
    if (!hasEmptyCard) void save()
  }
  const deleteHandler = (position: number) => {
    const rest = moveAllItems(cards, bill, position)
    if (rest) edit(rest)
    else setError(string('noUnpaidCarts'))
  }
  const settleHandler = ({ guest_id }: Card) => {
    chooseGuest(guest_id)
    openScreen('PaymentScreen')
  }

  return (
    <>
      <SplitBillHeader
        {...{ saved, saveHandler, backHandler }}
        heading={string('splitCustomerOrder', namesOf(order))}
        addGuestHandler={seated.length < getTotalItems(order) ? () => edit(withNewGuest(cards)) : undefined}
        editHandler={() => edit(cards)}
      />
      <CardShelf>
        {cards.map((card, position) => (
          <SplitBillCard
            key={card.guest_id}
            {...{ card, position, saved }}
            count={cards.length}
            share={shareOf(bill, card)}
            overpaid={refundsOfGuest(card.guest_id, bill).open}
            onMove={(dish, side) => edit(moveItem(cards, bill, position, dish, side))}
            onDelete={() => deleteHandler(position)}
            onPrint={() => void print({ kind: 'finalBill', order, guestId: card.guest_id })}
            onSettle={owedOn(bill) > 0 ? () => settleHandler(card) : undefined}
          />
        ))}
      </CardShelf>
      <CustomToast visible={error !== null} setVisible={() => setError(null)} title={error} style={styles.toast} />
    </>
  )
}

const styles = StyleSheet.create({
  foot: { paddingHorizontal: u(16), paddingVertical: u(12), borderTopWidth: 1, borderTopColor: Colors.line },
  toast: { top: '60%', maxWidth: '92%', pointerEvents: 'none' },
  dark: { backgroundColor: Colors.ink },
})
