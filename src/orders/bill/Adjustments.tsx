/*
 * Draws the bill lines that staff can fill or clear, and sends the commands that follow. A line
 * gets a label and terms: null terms mean that nothing is set and bring a link to add it, other
 * terms are shown with a way to remove them. A hold from the parent takes both away. Discounts and
 * top-ups go through a popup, while the service charge is put back directly.
 */
import { AppConstants } from '../../common/appConstants'
import type { Bill, Order } from '../../database/schema'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { openPopup } from '../../shared/openPopup'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, useAppStore, type AppDispatch } from '../../store'
import { setOrderCharges, setOrderDiscount, setOrderTopup } from '../../store/commands'
import { useString } from '../../ui'
import { BillLine, BillLink } from './BillLine'
import { getCouponDict, lacksServiceCharge, getDictForTopup, type Adjustment } from './billTexts'

/** The lines with which staff change an open bill: service charge, discount and top-up. */
export function Adjustments({ order, bill, isHeld }: { order: Order; bill: Bill; isHeld: boolean }) {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const orderTab = useAppSelector(({ dashboard }) => dashboard.orderTab)
  const isWaived = useAppSelector(({ realmReducer }) => lacksServiceCharge(order, bill, realmReducer.restaurantDetail))
  const opener = (flag: 'discountOnBillVisible' | 'topupOnBillVisible') => () =>
    openPopup(store, flag, { orderId: order.order_id, permission: 'ADD_DISCOUNT' })
  // Removing is the same command as setting, with null in place of the discount.
  const removeDiscountFromExistingOrderFromLibrary = () => setOrderDiscount(store.dispatch, { order, discount: null })
  const removeTopupFromExistingOrderFromLibrary = () => setOrderTopup(store.dispatch, { order, topup: null })
  const addServiceCharge = () => addRemoveServiceCharge(store.dispatch, order, true)
  return (
    <>
      {isWaived && orderTab === AppConstants.RUNNING_TAB && (
        <AdjustmentLine
          label={string('serviceCharges')}
          terms={null}
          addTitle={string('add')}
          isHeld={isHeld}
          onAdd={addServiceCharge}
        />
      )}
      <AdjustmentLine
        {...getCouponDict(order, bill, orderTab, money)}
        isHeld={isHeld}
        onAdd={opener('discountOnBillVisible')}
        onRemove={removeDiscountFromExistingOrderFromLibrary}
      />
      <AdjustmentLine
        {...getDictForTopup(bill, money)}
        isHeld={isHeld}
        onAdd={opener('topupOnBillVisible')}
        onRemove={removeTopupFromExistingOrderFromLibrary}
      />
    </>
  )
}

export function addRemoveServiceCharge(dispatch: AppDispatch, order: Order, isCharged: boolean): void {
  // The command takes both skip flags at once, so the packaging one is passed on as it stands,
  // with 0 for a missing value. The service flag is inverted: charging sends a skip of 0, removing
  // sends 1.
  const skipPackagingCharge = order.skip_packaging_charge_operation ?? 0
  setOrderCharges(dispatch, { order, skipServiceCharge: isCharged ? 0 : 1, skipPackagingCharge })
  showToast(string(isCharged ? 'waitWhileAddServiceCharge' : 'waitWhileRemoveServiceCharge'))
}

interface AdjustmentLineProps extends Adjustment {
  addTitle?: string
  isHeld: boolean
  onAdd(): void
  onRemove?(): void
}

function AdjustmentLine({ label, terms, addTitle, isHeld, onAdd, onRemove }: AdjustmentLineProps) {
  const string = useString()
  const add = string('add')
  // Null and an empty string differ here: an empty string still counts as something set and keeps
  // its value line. Under a hold, null terms give a line with a blank value and no link.
  if (terms !== null || isHeld) {
    // There is nothing to remove with under a hold, or where no `onRemove` was given, as on the
    // service charge line.
    const remove = !isHeld && onRemove && { name: label, onPress: onRemove }
    return <BillLine label={label} value={terms ?? ''} remove={remove} />
  }
  return (
    <BillLine label={label}>
      <BillLink title={addTitle ?? add.toUpperCase()} label={`${add} ${label}`} onPress={onAdd} />
    </BillLine>
  )
}
