import { CopyPlus } from 'lucide-react'
import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { measureOf, unitsOfPiece } from '../../billing/measures'
import { getComboItemDetails } from '../../common/orderTexts'
import { Colors, Styles, u } from '../../common/theme'
import type { CartItem as Line } from '../../database/schema'
import { useAfterPaint } from '../../platform/useAfterPaint'
import { openPopup } from '../../shared/openPopup'
import { discountTerms, perMeasure } from '../../shared/priceTexts'
import { useMoney } from '../../shared/useMoney'
import { ActionTypes, useAppSelector, useAppStore, type RootState } from '../../store'
import { removeLine, removeNote } from '../../store/commands'
import { selectDishName } from '../../store/selectors/dishNames'
import { selectLinePrice, selectOrderType } from '../../store/selectors/prices'
import { selectCountry, selectGlobalSettings } from '../../store/selectors/restaurant'
import { FoldedText, MyAppText, NoteAlert, smallStepper, Touchable, useString } from '../../ui'
import { repeatLine } from '../addToCart'
import { isSetFor } from '../availability'
import { useOrderTaking } from '../creation/useOrderTaking'
import { unweighed } from './cartContents'
import { CartQuantityModifier } from './CartQuantityModifier'
import { SwipeRow } from './SwipeRow'

interface CartItemProps {
  line: Line
  amount: number
  /** Its weight is what staff type next. */
  isWeighedNext: boolean
}

/** A line of the cart. Pulled to the right it offers the same again, to the left its deletion. */
export const CartItem = memo(function CartItem({ line, amount, isWeighedNext }: CartItemProps) {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const taking = useOrderTaking()
  const name = useAppSelector((state) => selectDishName(state, line))
  const country = useAppSelector(selectCountry)
  const price = useAppSelector((state) => selectLinePrice(state, line))
  const mayDiscount = useAppSelector(itemDiscountOrderType)
  // A tap's line and the total are painted first; its buttons follow a frame later.
  const isPainted = useAfterPaint(true, false)

  const openDiscount = () =>
    openPopup(store, 'discountOnItemVisible', {
      prepare: () => store.dispatch({ type: ActionTypes.SET_DISCOUNT_ON_ITEM_DETAIL, payload: line }),
    })
  const repeat = () => repeatLine(store, line, taking)
  const remove = () => removeLine(store.dispatch, { line })
  const title = (
    <MyAppText numberOfLines={2} size={16} weight="bold" tone="ink" style={mayDiscount && styles.link}>
      {name}
    </MyAppText>
  )
  const measure = measureOf(line)
  const given = mayDiscount && line.item_discount?.value ? line.item_discount : null

  return (
    <View role="listitem" style={styles.line}>
      <SwipeRow
        left={{ title: string('repeat'), icon: CopyPlus, fill: Colors.greenInk, onPress: repeat }}
        right={{ title: string('delete'), icon: 'delete', fill: Colors.redInk, onPress: remove }}
        style={styles.row}
      >
        <View style={Styles.grow}>
          {mayDiscount ? (
            <Touchable onPress={openDiscount} style={styles.name}>
              {title}
            </Touchable>
          ) : (
            title
          )}
          {measure && (
            <Detail
              text={`${string('qty')}: ${line.quantity} ${measure}`}
              tone={line.quantity === unweighed ? 'red' : 'quiet'}
            />
          )}
          {Boolean(line.is_combo_item) && <Detail text={getComboItemDetails(line)} />}
          {line.variation_name ? <Choices label={string('variants')} text={line.variation_name} /> : null}
          {line.new_addons_name ? <Choices label={string('addOns')} text={line.new_addons_name} /> : null}
          {given && (
            <Detail
              text={`${string('Discount')}: ${discountTerms(given, unitsOfPiece(line, line.quantity ?? 0), money, country)} - ${given.reason}`}
            />
          )}
          <MyAppText size={14}>{money(price * (Number(line.base_qty) || 1)) + perMeasure(line, country)}</MyAppText>
        </View>
        <View style={styles.right}>
          <MyAppText money size={16} weight="bold" tone="ink">
            {money(amount)}
          </MyAppText>
          <View style={smallStepper}>
            {isPainted && <CartQuantityModifier selectedCartItem={line} isWeighedNext={isWeighedNext} />}
          </View>
        </View>
      </SwipeRow>
      {Boolean(line.special_note) && (
        <View style={styles.note}>
          <NoteAlert
            isEditAllow
            title={`${name}: `}
            desc={line.special_note}
            item={line}
            removeInstructionCartItem={() => removeNote(store.dispatch, { line })}
          />
        </View>
      )}
    </View>
  )
})

const itemDiscountOrderType = (state: RootState) =>
  isSetFor(selectGlobalSettings(state)?.item_level_discount, selectOrderType(state))

const Detail = ({ text, tone = 'quiet' }: { text?: string; tone?: 'quiet' | 'red' }) => (
  <MyAppText size={14} tone={tone}>
    {text}
  </MyAppText>
)

const Choices = (props: { label: string; text: string }) => <FoldedText size={14} {...props} />

const styles = StyleSheet.create({
  line: { borderBottomWidth: 1, borderBottomColor: Colors.line },
  row: { flexDirection: 'row', gap: u(12), paddingHorizontal: u(16), paddingVertical: u(10) },
  // Large enough for a finger without making the line any higher.
  name: { alignSelf: 'flex-start', maxWidth: '100%', marginVertical: -10, paddingVertical: 10 },
  link: { textDecorationLine: 'underline', textDecorationColor: Colors.unSelectTextColor },
  right: { alignItems: 'flex-end', gap: u(4) },
  note: { paddingHorizontal: u(16), paddingBottom: u(10) },
})
