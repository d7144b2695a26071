/*
 * Asks for confirmation, then has a past order reverted. The order comes from the popup hook and
 * is checked on each render, so the button names the reason as soon as a revert is no longer
 * possible. A confirmed press passes the permission check before revertOrder runs.
 */
import { Undo2 } from 'lucide-react'
import { useState } from 'react'
import { deletionRefusal } from '../../common/orderEnding'
import { isPastOrder } from '../../common/orderStatus'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { withPermission } from '../../shared/withPermission'
import { useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, MyAppText, Question, useString } from '../../ui'
import { orderTitle } from '../orderLabels'
import { revertOrder } from './revertOrder'

/** Asks before a finished order is made to run again. */
export function RevertOrderPopup() {
  const string = useString()
  const store = useAppStore()
  const { order } = usePopupOrder('revertVisible')
  const [isLoading, setLoading] = useState(false)
  // Another device may have been quicker.
  const refusal = deletionRefusal(order) ?? (isPastOrder(order) ? null : 'revertSuccessful')
  // The refusal is ignored while loading: the order may start running by sync before this device's
  // own request has ended, and the button should then stay busy.
  const isOff = refusal !== null && !isLoading
  const close = () => store.dispatch(setPopupVisible('revertVisible', false))
  // Loading starts inside the callback, so the popup can still be closed as long as the permission
  // has not been given.
  const revertHandler = () =>
    withPermission(store, 'CAN_REVERT_ORDER', () => {
      setLoading(true)
      // Closes however the request ends. revertOrder also returns normally after a refusal, so the
      // popup does not stay open for a second try.
      void revertOrder(store, order!.order_id).finally(close)
    })

  return (
    <Question
      band
      icon={Undo2}
      tone="red"
      heading={string('revertOrder')}
      text={string('revertSubHeading')}
      onClose={isLoading ? undefined : close}
      footer={
        <>
          <Button main grow kind="plain" title={string('cancel')} disabled={isLoading} onPress={close} />
          <Button
            main
            grow
            title={string((isOff && refusal) || 'revert')}
            busy={isLoading}
            disabled={isOff}
            onPress={revertHandler}
          />
        </>
      }
    >
      {order && (
        <MyAppText center size={18} weight="bold" tone="ink">
          {orderTitle(order)}
        </MyAppText>
      )}
    </Question>
  )
}
