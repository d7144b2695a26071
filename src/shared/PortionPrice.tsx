/*
 * Sets a finished price text in bold and, if perMeasure gives a text for the dish, a small quiet
 * line below it. The caller's size and tone reach the price alone.
 */
import type { ComponentProps } from 'react'
import { View, type StyleProp, type ViewStyle } from 'react-native'
import type { OrderItem } from '../database/schema'
import { useAppSelector } from '../store'
import { selectCountry } from '../store/selectors/restaurant'
import { MyAppText } from '../ui'
import { perMeasure } from './priceTexts'

interface PortionPriceProps extends Pick<ComponentProps<typeof MyAppText>, 'size' | 'tone'> {
  dish: Pick<OrderItem, 'unit' | 'base_qty'>
  price: string
  style?: StyleProp<ViewStyle>
}

/** The price of one portion and, under that of a dish by weight, how much it buys. */
export function PortionPrice({ dish, price, size, tone, style }: PortionPriceProps) {
  // The selector hook sits in the argument and so runs at each drawing, whatever the dish; behind
  // a condition it would upset the order of hooks.
  const per = perMeasure(dish, useAppSelector(selectCountry))
  return (
    <View style={style}>
      <MyAppText money size={size} weight="bold" tone={tone}>
        {price}
      </MyAppText>
      {per && (
        <MyAppText money size={12} tone="quiet">
          {per}
        </MyAppText>
      )}
    </View>
  )
}
