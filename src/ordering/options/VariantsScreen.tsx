import { useRef, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { extrasPrice, portionOf } from '../../billing/dishes'
import { measureOf } from '../../billing/measures'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { asTypedAmount, readAmount } from '../../common/typedAmount'
import type { MenuItem } from '../../database/schema'
import { bringIntoSight } from '../../platform/bringIntoSight'
import { Draft } from '../../platform/Draft'
import { perMeasure } from '../../shared/priceTexts'
import { StaffScreen } from '../../shared/StaffScreen'
import { useMoney } from '../../shared/useMoney'
import { closeScreen, isOpen, useAppDispatch, useAppSelector, type PropsOf } from '../../store'
import { addDishWithOptions } from '../../store/commands'
import { selectDishName } from '../../store/selectors/dishNames'
import { selectDishPrice } from '../../store/selectors/prices'
import { selectCountry, selectCurrency } from '../../store/selectors/restaurant'
import { CloseButton, Grid, gutter, MoneyField, MyAppText, Row, Stepper, useIsWide, useString } from '../../ui'
import { lacksPrice } from '../addToCart'
import { Foot, FootButton } from '../Foot'
import { firstChoices, isShort, typedPriceOf } from './choices'
import { VariantsCart } from './VariantsCart'
import { VariantsCategories } from './VariantsCategories'

/** The option picker: a dish's options and add-ons, its price if it has none, and how many go into the cart like that. */
export function VariantsScreen({ componentId, menuItem, cartItem, ...sources }: PropsOf<'VariantsScreen'>) {
  const string = useString()
  const money = useMoney()
  const dispatch = useAppDispatch()
  const isWide = useIsWide()
  const name = useAppSelector((state) => selectDishName(state, menuItem))
  const currency = useAppSelector(selectCurrency)
  const country = useAppSelector(selectCountry)
  const [typedPrice, setTypedPrice] = useState(cartItem ? asTypedAmount(typedPriceOf(cartItem), country) : '')
  const { amount, problem } = readAmount(typedPrice, country)
  const asksPrice = lacksPrice(menuItem)
  const isUnpriced = asksPrice && !amount
  const dish = asksPrice ? { ...menuItem, original_price: amount } : menuItem
  const basePrice = useAppSelector((state) => selectDishPrice(state, dish))
  const [choices, setChoices] = useState(() => firstChoices(sources, cartItem))
  const [submitted, setSubmitted] = useState(false)
  const firstShort = useRef<View>(null)
  const { selectedQuantity: quantity, selectedVariations: options, selectedAddons: addOns } = choices

  const goBack = () => closeScreen(componentId)
  const step = (by: number) =>
    setChoices((before) => ({ ...before, selectedQuantity: Math.max(1, before.selectedQuantity + by) }))
  const add = () => {
    setSubmitted(true)
    const isLacking = isUnpriced || sources.variationsList.some((group) => isShort(choices, group))
    if (isLacking) return bringIntoSight(firstShort.current)
    // Two fingers may press before the screen is off the glass.
    if (!isOpen('VariantsScreen')) return
    addDishWithOptions(dispatch, { dish, quantity, options, addOns, price: dish.original_price })
    goBack()
  }

  const summary = <VariantsCart {...sources} choices={choices} />
  const price = money(isUnpriced ? 0 : (basePrice + extrasPrice(options, addOns)) * quantity)
  return (
    <StaffScreen>
      <Draft>
        <VariantsHeader name={name} dish={menuItem} quantity={quantity} onStep={step} onClose={goBack} />
        <View style={[Styles.grow, isWide && styles.sideBySide]}>
          <ScrollView>
            {asksPrice && (
              <Grid columns={isTablet ? 3 : 1} style={styles.price}>
                <View ref={isUnpriced ? firstShort : null}>
                  <MoneyField
                    amount
                    autoFocus
                    label={string('price') + perMeasure(menuItem, country)}
                    unit={currency}
                    placeholder={string('enterPrice')}
                    value={typedPrice}
                    error={problem ?? (submitted && isUnpriced ? string('enterPrice') : null)}
                    onChangeText={setTypedPrice}
                  />
                </View>
              </Grid>
            )}
            <VariantsCategories
              {...sources}
              choices={choices}
              submitted={submitted}
              firstShort={isUnpriced ? null : firstShort}
              onChange={setChoices}
            />
            {!isWide && summary}
          </ScrollView>
          <View style={isWide && styles.side}>
            {isWide && <ScrollView>{summary}</ScrollView>}
            <Foot>
              <FootButton title={string('addItemCart', { price })} onPress={add} />
            </Foot>
          </View>
        </View>
      </Draft>
    </StaffScreen>
  )
}

interface VariantsHeaderProps {
  name: string
  dish: MenuItem
  quantity: number
  onStep(by: number): void
  onClose(): void
}

function VariantsHeader({ name, dish, quantity, onStep, onClose }: VariantsHeaderProps) {
  const string = useString()
  const width = useIsWide() && styles.count
  const measure = measureOf(dish)
  return (
    <Row gap={isTablet ? 16 : 8} style={styles.header}>
      <CloseButton onPress={onClose} />
      <MyAppText numberOfLines={2} size={isTablet ? 24 : 18} weight="bold" tone="ink" style={Styles.grow}>
        {name}
      </MyAppText>
      <Stepper small={!isTablet} label={string('qty')} value={quantity} min={1} onStep={onStep} style={width}>
        {measure && (
          <MyAppText center size={isTablet ? 18 : 14} weight="bold" tone="ink">
            {quantity * portionOf(dish)} {measure}
          </MyAppText>
        )}
      </Stepper>
    </Row>
  )
}

const styles = StyleSheet.create({
  header: {
    minHeight: u(isTablet ? 80 : 68),
    paddingHorizontal: u(isTablet ? 16 : 12),
    borderBottomWidth: 1,
    borderBottomColor: Colors.line,
  },
  count: { width: u(328) },
  price: { paddingTop: u(16), paddingHorizontal: gutter },
  sideBySide: { flexDirection: 'row' },
  side: { width: u(360), borderLeftWidth: 1, borderLeftColor: Colors.line, backgroundColor: Colors.mist },
})
