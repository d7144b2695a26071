import { StyleSheet } from 'react-native'
import { portionOf } from '../../billing/dishes'
import { measureOf } from '../../billing/measures'
import { Colors, Styles, touch, u } from '../../common/theme'
import { PortionPrice } from '../../shared/PortionPrice'
import { useMoney } from '../../shared/useMoney'
import { quantityText } from '../../slips/texts/itemTexts'
import { Icon, MyAppText, Row, Touchable } from '../../ui'
import type { Dish } from './cards'

interface SplitBillDishRowProps {
  dish: Dish
  /** The split is saved, or the guest has paid. */
  isFixed: boolean
  isPaid: boolean
  /** Missing where no guest stands on that side. */
  onLeft?(): void
  onRight?(): void
}

/** While staff share out, the row's left half hands one unit to the guest at the left, its right half to the right. */
export function SplitBillDishRow({ dish, isFixed, isPaid, onLeft, onRight }: SplitBillDishRowProps) {
  const money = useMoney()
  const text = { size: 16, weight: 'medium', tone: isPaid ? 'quiet' : 'ink' } as const
  const name = (
    <MyAppText {...text} truncate={15} numberOfLines={2} style={Styles.grow}>
      {dish.item_name}
    </MyAppText>
  )
  const figures = (
    <>
      <MyAppText
        {...text}
        money
      >{`X ${quantityText({ qty: dish.item_quantity, measure: measureOf(dish) })}`}</MyAppText>
      <PortionPrice
        dish={dish}
        price={money((dish.item_price ?? 0) * portionOf(dish))}
        size={16}
        tone={text.tone}
        style={styles.price}
      />
    </>
  )
  if (isFixed)
    return (
      <Row gap={8} style={styles.fixed}>
        {name}
        {figures}
      </Row>
    )

  return (
    <Row style={styles.movable}>
      <Touchable disabled={!onLeft} onPress={onLeft} style={[styles.half, Styles.grow]}>
        {onLeft && <Icon name="back" size={u(22)} color={Colors.primaryBlue} />}
        {name}
      </Touchable>
      <Touchable disabled={!onRight} onPress={onRight} style={[styles.half, styles.right]}>
        {figures}
        {onRight && <Icon name="forward" size={u(22)} color={Colors.primaryBlue} />}
      </Touchable>
    </Row>
  )
}

const styles = StyleSheet.create({
  fixed: { minHeight: u(48), borderBottomWidth: 1, borderStyle: 'dashed', borderBottomColor: Colors.lineStrong },
  movable: { minHeight: touch(56), alignItems: 'stretch', borderRadius: u(4), backgroundColor: Colors.mist },
  half: { flexDirection: 'row', alignItems: 'center', gap: u(6), paddingLeft: u(8), borderRadius: u(4) },
  right: { paddingRight: u(8) },
  price: { minWidth: u(80) },
})
