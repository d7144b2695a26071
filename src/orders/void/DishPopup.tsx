import { useState, type ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { unitsOfPiece } from '../../billing/measures'
import { changeRefusal } from '../../common/orderEnding'
import { Colors, font, Styles, u } from '../../common/theme'
import type { OrderItem } from '../../database/schema'
import { TypedInput } from '../../platform/TypedInput'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { ActionTypes, useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, MyAppText, Popup, Row, Section, Stepper, useCountField, useString } from '../../ui'
import { orderTitle } from '../orderLabels'
import { lineOf } from './voidDish'

const lists = { voidItemVisible: 'items', unvoidItemVisible: 'void_items' } as const
const endings = { voidItemVisible: 'dishVoided', unvoidItemVisible: 'dishUnvoided' } as const

/** The line that a popup was opened for, as it stands now, and how many of its units staff mean. */
export function useChosenDish(flag: keyof typeof lists) {
  const dispatch = useAppDispatch()
  const { order, bill } = usePopupOrder(flag)
  const orderItemId = useAppSelector(({ dashboard }) => dashboard.selectedItemId)
  const line = lineOf<Pick<OrderItem, 'order_item_id' | 'item_quantity' | 'item_name' | 'unit'>>(
    order?.[lists[flag]],
    orderItemId,
  )
  const units = line?.item_quantity ?? 0
  // Another device may take the whole line away meanwhile.
  const [name] = useState(line?.item_name ?? '')
  const [wanted, setWanted] = useState(() => unitsOfPiece(line ?? {}, units))
  const within = (count: number) => Math.min(Math.max(1, count), units)
  return {
    order,
    bill,
    orderItemId,
    name,
    units,
    quantity: within(wanted),
    step: (by: number) => setWanted((count) => within(Math.min(count, units) + by)),
    isBlank: wanted === 0,
    refusal: changeRefusal(order) ?? (units === 0 ? endings[flag] : null),
    setWanted,
    clearStateAndClose() {
      dispatch(setPopupVisible(flag, false))
      dispatch({ type: ActionTypes.SET_ITEM_ID, payload: null })
    },
  }
}

interface DishPopupProps {
  dish: ReturnType<typeof useChosenDish>
  title: string
  description: ReactNode
  /** Names the counter. */
  subHeading: string
  destroys?: boolean
  onConfirm(): void
  children?: ReactNode
}

/** A dish that is sold by weight has hundreds of units: those are typed. */
const mostToCount = 20

/** What voiding and unvoiding share: the question, a counter, and the two answers. */
export function DishPopup({ dish, title, description, subHeading, destroys, onConfirm, children }: DishPopupProps) {
  const string = useString()
  const confirm = () => {
    onConfirm()
    dish.clearStateAndClose()
  }
  return (
    <Popup
      title={title}
      header={{ subHeading: dish.order && orderTitle(dish.order) }}
      width={778}
      onClose={dish.clearStateAndClose}
      footer={
        <>
          <Button main grow kind="plain" title={string('cancel')} onPress={dish.clearStateAndClose} />
          <Button
            main
            grow
            kind={destroys ? 'danger' : 'primary'}
            title={dish.refusal ? string(dish.refusal) : title}
            disabled={dish.isBlank || dish.refusal !== null}
            onPress={confirm}
          />
        </>
      }
    >
      <Section gap={16}>
        <MyAppText size={16}>{description}</MyAppText>
        <Row gap={12}>
          <MyAppText size={16} weight="medium" tone="ink" style={Styles.grow}>
            {subHeading}
          </MyAppText>
          <Stepper label={subHeading} value={dish.quantity} min={1} max={dish.units} onStep={dish.step}>
            {dish.units > mostToCount ? <UnitsField dish={dish} label={subHeading} /> : undefined}
          </Stepper>
        </Row>
      </Section>
      {children}
    </Popup>
  )
}

function UnitsField({ dish, label }: { dish: DishPopupProps['dish']; label: string }) {
  const count = dish.isBlank ? 0 : dish.quantity
  const { field, isWrong } = useCountField({ count, onCount: dish.setWanted, most: dish.units })
  return <TypedInput {...field} aria-label={label} style={[font.bold, styles.count, isWrong && Styles.wrong]} />
}

export function DishName({ name }: { name: string }) {
  return (
    <MyAppText size={16} weight="bold" tone="ink">
      {name}
    </MyAppText>
  )
}

const styles = StyleSheet.create({
  count: { height: '100%', fontSize: u(20), textAlign: 'center', color: Colors.ink },
})
