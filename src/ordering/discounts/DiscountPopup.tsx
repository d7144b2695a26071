import type { ReactNode } from 'react'
import { Button, Popup, useString } from '../../ui'
import { canApply, type DiscountForm } from './form'

interface DiscountPopupProps {
  title: string
  /** Names the order, where it isn't the one that is being taken. */
  subHeading?: string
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
  const { title, subHeading, form, tabs, height, onApply, removeHandler, onClose, children } = props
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
            <Button main grow kind="dangerOutline" title={string('remove')} onPress={closingAfter(removeHandler)} />
          )}
          <Button main grow title={string('apply')} disabled={!canApply(form)} onPress={closingAfter(onApply)} />
        </>
      }
    >
      {children}
    </Popup>
  )
}
