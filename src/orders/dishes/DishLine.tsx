import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { measureOf } from '../../billing/measures'
import { getComboItemDetails } from '../../common/orderTexts'
import { Colors, Styles, touch, u } from '../../common/theme'
import type { Order, OrderItem } from '../../database/schema'
import { PortionPrice } from '../../shared/PortionPrice'
import { quantityText } from '../../slips/texts/itemTexts'
import { useAppSelector } from '../../store'
import { selectDishName } from '../../store/selectors/dishNames'
import { Column, FoldedText, MyAppText, Row, Touchable, useString } from '../../ui'
import { controlWidth, panel } from '../panelStyles'

type Dish = OrderItem | Order['void_items'][number]

interface DishLineProps {
  dish: Dish
  /** Of one portion. */
  price: string
  /** Makes the name a link. */
  onPressName?(): void
  /** A button at the right end. */
  control?: ReactNode
  /** Under the price. */
  mark?: ReactNode
  /** Under the name, before and after what the dish consists of. */
  status?: ReactNode
  discount?: ReactNode
}

/** A dish, ordered or voided: name, number and price, and under them what it consists of. */
export function DishLine({ dish, price, onPressName, control, mark, status, discount }: DishLineProps) {
  const string = useString()
  const name = useAppSelector((state) => selectDishName(state, dish))
  const combo = getComboItemDetails(dish)
  const subDishes = [
    dish.addons_name && `${string('addons')} : ${dish.addons_name}`,
    dish.variation_name && `${string('variants')} : ${dish.variation_name}`,
  ]
    .filter(Boolean)
    .join('\n')
  const title = (
    <MyAppText size={16} weight="bold" tone="ink" style={[styles.title, onPressName && styles.link]}>
      {name}
    </MyAppText>
  )
  return (
    <>
      <Row>
        {onPressName ? (
          <Touchable onPress={onPressName} style={styles.name}>
            {title}
          </Touchable>
        ) : (
          <View style={styles.name}>{title}</View>
        )}
        <MyAppText size={16} weight="medium" money style={styles.quantity}>
          {`X ${quantityText({ qty: dish.item_quantity ?? 0, measure: measureOf(dish) })}`}
        </MyAppText>
        <PortionPrice dish={dish} price={price} size={14} tone="ink" style={styles.price} />
        <View style={panel.control}>{control}</View>
      </Row>
      {Boolean(status || combo || subDishes || discount || mark) && (
        <Row gap={8} style={styles.details}>
          <Column grow>
            {status}
            {Boolean(combo) && (
              <MyAppText size={12} tone="quiet">
                {combo}
              </MyAppText>
            )}
            {Boolean(subDishes) && <FoldedText text={subDishes} size={12} />}
            {discount}
          </Column>
          {mark}
        </Row>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  name: { ...Styles.grow, minHeight: touch(44), justifyContent: 'center', paddingVertical: u(8) },
  title: { lineHeight: u(22) },
  link: {
    textDecorationLine: 'underline',
    textDecorationColor: Colors.lineStrong,
    ...({ textUnderlineOffset: 4 } as object),
  },
  quantity: { paddingLeft: u(8) },
  price: { minWidth: u(76), paddingLeft: u(8) },
  details: { alignItems: 'flex-start', marginTop: -u(6), marginRight: controlWidth, marginBottom: u(8) },
})
