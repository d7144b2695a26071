/*
 * Shows the refund dialog for one order: the sum, how it was paid, and the ways back that the
 * server offers. The order and its bill come from the popup hook, the offered ways from the store;
 * a press goes through giveRefund, which answers whether to close. What can be chosen and whether
 * the button works are worked out again on each render, so a change that sync brings in shows at
 * once. The local state holds only the staff's choice, the sending flag and the sum last asked
 * for.
 */
import { Undo2 } from 'lucide-react'
import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { refundOf } from '../../billing/refunds'
import { deletionRefusal } from '../../common/orderEnding'
import { isPastOrder } from '../../common/orderStatus'
import { touch, u } from '../../common/theme'
import { howPaid } from '../../shared/howPaid'
import { useMoney } from '../../shared/useMoney'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useAppSelector, useAppStore, type RefundKind } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Choice, Column, MyAppText, Question, useString } from '../../ui'
import { orderTitle } from '../orderLabels'
import { giveRefund } from './giveRefund'
import { refundKindOf, refundKinds } from './refundRules'

/** Records how what was paid too much goes back to the guest. */
export function RefundPopup() {
  const string = useString()
  const store = useAppStore()
  const money = useMoney()
  const { order, bill } = usePopupOrder('refundVisible')
  // Options fetched for another order count as none, so the popup never offers ways that belong to
  // the order opened before it.
  const options = useAppSelector(({ dashboard: { refundOptions } }) =>
    refundOptions?.order_id === order?.order_id ? refundOptions : null,
  )
  // Stays null until staff press an option. The way in force is kind below, which falls back to
  // the first allowed one: with cash disabled and offline open, offline is marked without a press.
  const [chosen, setChosen] = useState<RefundKind | null>(null)
  const [isSending, setSending] = useState(false)
  const kind = refundKindOf(options, chosen)
  const refund = order && bill ? refundOf(order, bill) : null
  // Follows the refund while it is still owed and stands still once it is given. With 12.50 asked
  // for, the heading keeps 12.50 after the refund is recorded, whatever refundOf then reports.
  const [asked, setAsked] = useState(refund?.amount ?? 0)
  // Whoever hands the money over still reads this sum, not all that the order's guests have got back.
  const amount = refund?.isGiven ? asked : (refund?.amount ?? 0)
  // Setting state while rendering makes React render again at once. It ends there, because the
  // next pass finds both sums equal.
  if (amount !== asked) setAsked(amount)
  // Another device may have been quicker: nobody should reach into the drawer a second time.
  const refusal = deletionRefusal(order) ?? (refund?.isGiven ? 'refundGiven' : null)
  // Three things switch the button off: a refusal, nothing to give back, or an order that is not
  // past. Only the refusal also replaces the button's text.
  const isOff = refusal !== null || amount === 0 || !isPastOrder(order)

  const close = () => store.dispatch(setPopupVisible('refundVisible', false))
  // Sending is reset only after a failure, so staff can try again; after a success the popup
  // closes instead.
  const giveRefundHandler = async () => {
    if (!order || !kind) return
    setSending(true)
    if (await giveRefund(store, { order, amount, kind })) close()
    else setSending(false)
  }

  // While sending, the popup can't be closed and the button keeps its usual text. The refund's own
  // mark may arrive by sync before giveRefund returns, and would otherwise be shown as a refusal.
  return (
    <Question
      icon={Undo2}
      heading={`${string('refund')} ${money(amount)}`}
      onClose={isSending ? undefined : close}
      footer={
        <>
          <Button main grow kind="plain" title={string('cancel')} disabled={isSending} onPress={close} />
          <Button
            main
            grow
            title={string((!isSending && refusal) || 'giveRefund')}
            disabled={!kind || isSending || isOff}
            onPress={giveRefundHandler}
          />
        </>
      }
      loading={isSending}
    >
      {order && (
        <MyAppText center size={16} weight="medium" tone="ink">
          {orderTitle(order)}
        </MyAppText>
      )}
      {order && bill && (
        <MyAppText center size={14} tone="quiet">
          {howPaid(order, bill, money)}
        </MyAppText>
      )}
      <MyAppText center size={16} tone="quiet">
        {string('howReturnMoney')}
      </MyAppText>
      <Column role="radiogroup" gap={8} style={styles.options}>
        {refundKinds
          .filter((each) => options?.[each]?.is_visible === 1)
          .map((each) => (
            <RefundOptionCell key={each} kind={each} {...options![each]!} chosen={each === kind} onPress={setChosen} />
          ))}
      </Column>
    </Question>
  )
}

const texts = {
  cash: { title: 'refundByCash', subTitle: null },
  offline: { title: 'refundByThirdParty', subTitle: 'paymentThirdParty' },
  online: { title: 'refundByCorvana', subTitle: 'paymentCorvana' },
} as const

interface RefundOptionCellProps {
  kind: RefundKind
  disable: number
  error_message?: string
  chosen: boolean
  onPress(kind: RefundKind): void
}

/**
 * A disabled way stays in the list but can't be pressed, and its quiet tone wins over the blue of
 * a chosen one. Ways that are not visible were filtered out before.
 */
function RefundOptionCell({ kind, disable, error_message, chosen, onPress }: RefundOptionCellProps) {
  const string = useString()
  const { title, subTitle } = texts[kind]
  const disabled = disable === 1
  const tone = disabled ? 'quiet' : chosen ? 'blue' : 'ink'
  return (
    <Choice mark="radio" chosen={chosen} disabled={disabled} onPress={() => onPress(kind)} style={styles.option}>
      <Column grow>
        <MyAppText size={16} weight="medium" tone={tone}>
          {string(title)}
        </MyAppText>
        {subTitle && (
          <MyAppText size={14} tone="quiet">
            {string(subTitle)}
          </MyAppText>
        )}
        {subTitle && Boolean(error_message) && (
          <MyAppText size={14} tone="red">
            {error_message}
          </MyAppText>
        )}
      </Column>
    </Choice>
  )
}

const styles = StyleSheet.create({
  options: { marginTop: u(12) },
  option: { minHeight: touch(64), paddingVertical: u(8) },
})
