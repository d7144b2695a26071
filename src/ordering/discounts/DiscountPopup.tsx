import type { ReactNode } from 'react'
import type { TextKey } from '../../i18n'
import { Button, Popup, useString } from '../../ui'
import { canApply, type DiscountForm } from './form'

/** Where the discount isn't for the order that is being taken. */
export interface OfOrder {
  /** Names the order. */
  subHeading?: string
  /** What has ended it meanwhile, in place of the answer. */
  refusal?: TextKey | null
}

interface DiscountPopupProps extends OfOrder {
  title: string
  form: DiscountForm
  tabs?: ReactNode
  height?: number
  onApply(): void
  removeHandler?(): void
  onClose(): void
  children: ReactNode
}

/** The frame of discounts and top-ups: every answer closes it. */
export function DiscountPopup(props: DiscountPopupProps) {
  const { title, subHeading, form, refusal, tabs, height, onApply, removeHandler, onClose, children } = props
  const string = useString()
  const closingAfter = (act: () => void) => () => {
    act()
    onClose()
  }
  return (
    <Popup
      title={title}
      header={{ subHeading }}
      width={778}
      height={height}
      top={tabs}
      onClose={onClose}
      footer={
        <>
          {removeHandler && (
            <Button
              main
              grow
              kind="dangerOutline"
              title={string('remove')}
              disabled={Boolean(refusal)}
              onPress={closingAfter(removeHandler)}
            />
          )}
          <Button
            main
            grow
            title={string(refusal ?? 'apply')}
            disabled={Boolean(refusal) || !canApply(form)}
            onPress={closingAfter(onApply)}
          />
        </>
      }
    >
      {children}
    </Popup>
  )
}
