import type { ReactNode } from 'react'
import { string, type TextKey } from '../../i18n'
import { useAppDispatch, type RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Question } from '../../ui'

export const DeleteType = { Payment: 0, Order: 1, Cancel: 2 } as const

/** The card terminal's popup asks under the same flag whether to cancel. */
export const isDeleting = ({ popup }: RootState): boolean =>
  popup.deletePaymentVisible && !popup.openPineLabTerminalVisible

interface DeletePaymentPopupProps {
  deleteType: (typeof DeleteType)[keyof typeof DeleteType]
  /** The method of the payment that is to go. */
  name?: string | null
  /** Deletes or cancels. The popup closes unless the answer is false. */
  onConfirm(): boolean | void | Promise<boolean | void>
  /** Why there is nothing to delete any more, in place of the answer. */
  refusal?: TextKey | null
  /** While a server is being asked nothing can be pressed. */
  isBusy?: boolean
  /** Names what it is about. */
  children?: ReactNode
}

const faces = {
  [DeleteType.Payment]: { icon: 'delete', heading: 'deletePayment', text: 'deletePaymentSubHeading' },
  [DeleteType.Order]: { icon: 'delete', heading: 'deleteOrder', text: 'deleteConfirmationMsg' },
  [DeleteType.Cancel]: { icon: 'cancel', heading: 'cancelPayment', text: 'cancelPaymentDesc' },
} as const

/** The one question before a payment or an order is deleted, or a running payment cancelled. */
export function DeletePaymentPopup(props: DeletePaymentPopupProps) {
  const { deleteType, name, onConfirm, refusal, isBusy, children } = props
  const dispatch = useAppDispatch()
  const { icon, heading, text } = faces[deleteType]
  const close = () => void dispatch(setPopupVisible('deletePaymentVisible', false))
  const confirm = async () => {
    if (!isBusy && (await onConfirm()) !== false) close()
  }

  const footer =
    deleteType === DeleteType.Cancel ? (
      <>
        <Button main grow kind="dangerOutline" title={string('yesCancel')} onPress={confirm} />
        <Button main grow title={string('noContinue')} onPress={close} />
      </>
    ) : (
      <>
        <Button main grow kind="plain" title={string('cancel')} disabled={isBusy} onPress={close} />
        <Button
          main
          grow
          kind="danger"
          title={string(refusal ?? 'delete')}
          disabled={Boolean(refusal)}
          onPress={confirm}
        />
      </>
    )
  return (
    <Question
      icon={icon}
      tone="red"
      heading={string(heading)}
      text={string(text, { name })}
      loading={isBusy}
      onClose={isBusy ? undefined : close}
      footer={footer}
    >
      {children}
    </Question>
  )
}
