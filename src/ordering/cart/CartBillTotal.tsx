import { NotebookPen } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import type { BillResult } from '../../billing'
import { Colors, Styles, u } from '../../common/theme'
import { useAfterPaint } from '../../platform/useAfterPaint'
import { openPopup } from '../../shared/openPopup'
import { useMoney } from '../../shared/useMoney'
import { useAppDispatch, useAppSelector, useAppStore, type AppDispatch } from '../../store'
import { setCartDiscount, setCartTopup } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { selectOrderType } from '../../store/selectors/prices'
import { Icon, MyAppText, Row, Touchable, useString } from '../../ui'
import { useOrderTaking, useParticulars } from '../creation/useOrderTaking'
import { chargeRows, type Waiver } from './billRows'
import { useCartBill } from './useCartBill'

/**
 * The cart's bill from its sub-total to its round-off, with what staff can add to it and take off. A further round
 * brings only its dishes to an order, whose discount, top-up and charges are changed in its own panel.
 */
export function CartBillTotal() {
  // A tap's line and the total are painted first; these rows follow a frame later.
  return <BillRows bill={useAfterPaint(useCartBill((whole) => whole))} />
}

const BillRows = memo(function BillRows({ bill }: { bill: BillResult | null }) {
  const string = useString()
  const money = useMoney()
  const feeOf = (id: string) => bill?.fees.find((fee) => fee.id === id)
  const [discount, topup] = [feeOf('coupon_discount'), feeOf('topup')]
  return (
    <View style={styles.bill}>
      <AddInstructions />
      <FeeRow name={string('subTotal')} amount={money(feeOf('item_total')?.value)} />
      <Adjustment kind="discount" name={discount?.name ?? string('discount')} value={discount?.value} />
      <Adjustment kind="topup" name={topup?.name ?? string('topUp')} value={topup?.value} />
      {bill && <Charges bill={bill} />}
      <FeeRow name={string('roundOff')} amount={money(feeOf('round_off')?.value)} />
    </View>
  )
})

const AddInstructions = memo(function AddInstructions() {
  const string = useString()
  const dispatch = useAppDispatch()
  const addInstructionsHandler = () => dispatch(setPopupVisible('addInstructionsVisible', true))
  return (
    <Touchable onPress={addInstructionsHandler} style={styles.instructions}>
      <Icon name={NotebookPen} size={u(20)} color={Colors.blueInk} />
      <MyAppText size={14} weight="bold" tone="blue" style={styles.underlined}>
        {string('addInstructions').toUpperCase()}
      </MyAppText>
    </Touchable>
  )
})

const removeDiscount = (dispatch: AppDispatch) => setCartDiscount(dispatch, { discount: null })
const removeTopup = (dispatch: AppDispatch) => setCartTopup(dispatch, { topup: null })

const adjustments = {
  discount: { popup: 'discountOnBillVisible', field: 'coupon_id', remove: removeDiscount },
  topup: { popup: 'topupOnBillVisible', field: 'topup_id', remove: removeTopup },
} as const

interface AdjustmentProps {
  kind: keyof typeof adjustments
  name: string
  value: number | undefined
}

/** The bill's discount or top-up: its amount opens the popup that sets it, for those who may. */
const Adjustment = memo(function Adjustment({ kind, name, value }: AdjustmentProps) {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const { popup, field, remove } = adjustments[kind]
  const isSet = useAppSelector(({ cartReducer }) => Boolean(cartReducer.currentCart?.[field]))
  const { isAddItemFlow } = useOrderTaking()
  // What a further round shows here is the sum of its dishes' own discounts.
  if (isAddItemFlow) return value ? <FeeRow name={name} amount={money(value)} /> : null

  const open = () => openPopup(store, popup, { permission: 'ADD_DISCOUNT' })
  return (
    <FeeRow name={name}>
      <Link title={value ? money(value) : string('add').toUpperCase()} of={name} onPress={open} />
      {Boolean(value) && isSet && <Remove of={name} onPress={() => remove(store.dispatch)} />}
    </FeeRow>
  )
})

function Charges({ bill }: { bill: BillResult }) {
  const money = useMoney()
  const { isAddItemFlow } = useOrderTaking()
  const marks = useParticulars()
  const restaurant = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail)
  const orderType = useAppSelector(selectOrderType)
  if (!restaurant) return null
  return chargeRows(bill, restaurant, orderType, marks).map(({ id, name, value, waiver, isWaived }, position) => (
    <FeeRow key={`${id} ${position}`} name={name} amount={isWaived && !isAddItemFlow ? undefined : money(value)}>
      {waiver && !isAddItemFlow && <Waive name={name} waiver={waiver} isWaived={isWaived} />}
    </FeeRow>
  ))
}

/** Takes a charge off this cart, or puts it back. */
const Waive = memo(function Waive({ name, waiver, isWaived }: { name: string; waiver: Waiver; isWaived?: boolean }) {
  const string = useString()
  const taking = useOrderTaking()
  const control = { of: name, onPress: () => taking.enter({ [waiver]: isWaived ? 0 : 1 }) }
  return isWaived ? <Link title={string('add').toUpperCase()} {...control} /> : <Remove {...control} />
})

function FeeRow({ name, amount, children }: { name: string; amount?: string; children?: ReactNode }) {
  return (
    <Row style={styles.fee}>
      <MyAppText size={14} style={Styles.grow}>
        {name}
      </MyAppText>
      {amount !== undefined && (
        <MyAppText money size={14} weight="bold" tone="ink">
          {amount}
        </MyAppText>
      )}
      {children}
    </Row>
  )
}

interface ControlProps {
  /** The row's name, for those who can't see which row it stands in. */
  of: string
  onPress(): void
}

function Link({ title, of, onPress }: ControlProps & { title: string }) {
  return (
    <Touchable aria-label={`${of}: ${title}`} onPress={onPress} style={styles.control}>
      <MyAppText money size={14} weight="bold" tone="blue">
        {title}
      </MyAppText>
    </Touchable>
  )
}

function Remove({ of, onPress }: ControlProps) {
  const string = useString()
  return (
    <Touchable aria-label={`${of}: ${string('remove')}`} onPress={onPress} style={styles.control}>
      <Icon name="delete" size={u(20)} color={Colors.darkGray} />
    </Touchable>
  )
}

const styles = StyleSheet.create({
  bill: { paddingHorizontal: u(16), paddingBottom: u(4) },
  instructions: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-end', gap: u(8) },
  underlined: { textDecorationLine: 'underline' },
  fee: { minHeight: u(30) },
  control: { alignItems: 'flex-end', justifyContent: 'center' },
})
