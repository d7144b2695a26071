/*
 * Ties each database job to the piece of store state that requests it. An entry holds a function
 * that reads the watched value, the job, and the actions that clean up after a request. There are
 * three kinds: a toggle also carries the action that turns it, a flag is switched off by its own
 * reset actions, and a value is watched for itself. The actions are built once, when the module
 * loads, and the same objects serve each request, so they can hold only fixed values. The type of
 * the table demands an entry for each AnsweredJob and allows further names.
 */
import { ActionCreators as action, ActionTypes, type AppAction, type RootState } from '../../store'
import type { AnsweredJob } from '../../store/commands/answers'
import { staffAttendanceEntryIntoRealm } from './attendance'
import { addRemoveDiscountOnCartItem, updateDiscountCurrentCart, updateTopupCurrentCart } from './cartPrices'
import {
  addInstructionsCurrentCart,
  addVariantAddonItemCurrentCart,
  deleteCurrentCart,
  generateNewCart,
  removeInstructionCartItem,
  updateCurrentCartOrderType,
  updateItemCurrentCart,
} from './carts'
import type { Job } from './context'
import {
  addRemoveDiscountOnOrderItem,
  updateDeclineOrderExistingOrder,
  updateDiscountExistingOrder,
  updateServiceAndPackageChargeExistingOrder,
  updateTopupExistingOrder,
  updateVoidExistingOrder,
} from './existingOrders'
import { updateOrderGuests } from './guests'
import { addOrCreateOpenItem } from './openItems'
import { createOrderDetailAndBilling } from './orders'
import { paymentAddition, paymentDeletion } from './payments'
import type { Command } from './runCommands'

/**
 * Taken from Command, so the helpers below and the table can't drift from what an entry accepts.
 * It is a function of the whole state and not a value, because the table is built once while the
 * state goes on changing.
 */
type Watched = Command['watched']

/** A toggle with the action that turns it, and the parameters that a request leaves behind. */
const toggle = (watched: Watched, job: Job, turn: AppAction, ...reset: AppAction[]): Command => ({
  kind: 'toggle',
  watched,
  job,
  turn,
  reset,
})

/**
 * Has no action of its own to turn it, so the reset list must include the one that sets the
 * watched flag to false, besides those that clear parameters. For paymentDeletion that is
 * SET_INIT_PAYMENT_DELETION with false, next to the one that sets the payment's id to null.
 * Setting false twice does no harm, whereas turning a toggle twice brings it back. A new flag
 * entry without that action would leave its request standing in the state.
 */
const flag = (watched: Watched, job: Job, ...reset: AppAction[]): Command => ({ kind: 'flag', watched, job, reset })

/**
 * Takes the name when the table is built and returns a function that looks the field up in
 * whatever state it is given later. keyof limits the name to fields of this reducer, so a misspelt
 * or renamed one fails to compile and can't end up as a request that is never noticed.
 */
const cart =
  (name: keyof RootState['cartReducer']): Watched =>
  ({ cartReducer }) =>
    cartReducer[name]
/**
 * The same for the dashboard's state. The order type is watched through it as a value: its entry
 * resets nothing, because the field is the choice itself and has to stay after the job has run.
 */
const dashboard =
  (name: keyof RootState['dashboard']): Watched =>
  ({ dashboard }) =>
    dashboard[name]
/**
 * The same for realmReducer, where the requests to void and to decline are kept. The request for
 * guests is the only one in the init state, so its entry reads the field directly and needs no
 * helper.
 */
const synced =
  (name: keyof RootState['realmReducer']): Watched =>
  ({ realmReducer }) =>
    realmReducer[name]

/** All that screens ask the database for, under the names of the jobs. */
export const commands: Readonly<Record<AnsweredJob, Command> & Record<string, Command>> = {
  generateNewCart: toggle(cart('initiateNewCartCreate'), generateNewCart, action.initiateNewCartCreateFunc()),
  updateItemCurrentCart: toggle(
    cart('initiateUpdateCartItem'),
    updateItemCurrentCart,
    action.initiateUpdateCurrentCartFunc(),
  ),
  deleteCurrentCart: toggle(cart('initiateDeleteCart'), deleteCurrentCart, action.initiateDeleteCurrentCartFunc()),
  updateCurrentCartOrderType: {
    kind: 'value',
    watched: dashboard('selectOrderTypeObject'),
    job: updateCurrentCartOrderType,
    reset: [],
  },
  addOrCreateOpenItem: toggle(
    cart('initiateAddOrCreateOpenItemIntoCart'),
    addOrCreateOpenItem,
    action.initiateAddOrCreateOpenItemIntoCartFunc(),
    action.addOrCreateOpenItemIntoCartFunc(false, '', '', '', ''),
  ),
  addVariantAddonItemCurrentCart: toggle(
    cart('initiateAddVariantAddonItemIntoCart'),
    addVariantAddonItemCurrentCart,
    action.initiateAddVariantAddonItemToCartFunc(),
    action.addVariantAddonItemToCartFunc('', 1, null, null),
  ),
  addInstructionsCurrentCart: toggle(
    cart('initiateAddInstructionsIntoCurrentCart'),
    addInstructionsCurrentCart,
    action.initiateAddInstructionIntoCurrentCartFunc(),
    action.addInstructionIntoCurrentCart([], ''),
  ),
  removeInstructionCartItem: toggle(
    cart('initiateRemoveInstructionsIntoCurrentCartItem'),
    removeInstructionCartItem,
    action.initiateRemoveInstructionIntoCurrentCartItemFunc(),
    action.removeInstructionIntoCurrentCartItem(''),
  ),
  updateDiscountCurrentCart: toggle(
    cart('initiateUpdateDiscountIntoCurrentCart'),
    updateDiscountCurrentCart,
    action.initiateUpdateDiscountIntoCurrentCartFunc(),
    action.updateDiscountIntoCurrentCart('', '', '', 0, '', false),
  ),
  updateTopupCurrentCart: toggle(
    cart('initiateUpdateTopupIntoCurrentCart'),
    updateTopupCurrentCart,
    action.initiateUpdateTopupIntoCurrentCartFunc(),
    action.updateTopupIntoCurrentCart('', '', '', 0, '', false),
  ),
  addRemoveDiscountOnCartItem: toggle(
    cart('initiateAddRemoveCartItemDiscount'),
    addRemoveDiscountOnCartItem,
    action.initiateAddRemoveDiscountOnCartItemFunc(),
    action.addRemoveDiscountOnCartItem('', false, 0, 0, '', ''),
  ),
  addRemoveDiscountOnOrderItem: toggle(
    dashboard('initiateAddRemoveOrderItemDiscount'),
    addRemoveDiscountOnOrderItem,
    action.initiateAddRemoveDiscountOnOrderItemFunc(),
    action.addRemoveDiscountOnOrderItem('', '', false, 0, 0, '', ''),
  ),
  updateVoidExistingOrder: toggle(
    synced('initiateVoidDishOrderBillingUpdate'),
    updateVoidExistingOrder,
    action.initiateVoidDishOrderBillingFunc(),
    action.voidDIshOrderBillingUpdate(''),
  ),
  updateDeclineOrderExistingOrder: toggle(
    synced('initiateDeclineOrderBillingUpdate'),
    updateDeclineOrderExistingOrder,
    action.initiateDeclineOrderBillingFunc(),
    action.declineOrderBillingUpdate(''),
  ),
  createOrderDetailAndBilling: toggle(
    cart('initiateCreateOrderDetail'),
    createOrderDetailAndBilling,
    action.initiateCreateOrderDetailFunc(),
    action.createOrderDetailObjectFunc(0, '', '', '', null, '', 0, 0),
  ),
  paymentDeletion: flag(
    dashboard('initiatePaymentDeletion'),
    paymentDeletion,
    { type: ActionTypes.SET_INIT_DEL_CASH_MGT_ENTRY, payload: false },
    { type: ActionTypes.SET_INIT_PAYMENT_DELETION, payload: false },
    { type: ActionTypes.SET_DELETING_PAYMENT_ID, payload: null },
  ),
  paymentAddition: flag(
    dashboard('initiatePaymentAddition'),
    paymentAddition,
    { type: ActionTypes.SET_INIT_PAYMENT_ADDITION, payload: false },
    { type: ActionTypes.SET_INIT_CASH_MGT_ENTRY, payload: false },
  ),
  updateServiceAndPackageChargeExistingOrder: toggle(
    dashboard('initiateRemoveAddServicePackageCharge'),
    updateServiceAndPackageChargeExistingOrder,
    action.initiateRemoveAddServiceChargeFunc(),
    action.removeAddServiceCharge('', 0, 0),
  ),
  staffAttendanceEntryIntoRealm: toggle(
    dashboard('initiateStaffClockInClockOutEntry'),
    staffAttendanceEntryIntoRealm,
    action.initiateStaffClockInClockOutEntryFunc(),
  ),
  updateDiscountExistingOrder: toggle(
    dashboard('initiateUpdateDiscountExistingOrder'),
    updateDiscountExistingOrder,
    action.initiateUpdateDiscountExistingOrderFunc(),
    action.updateDiscountIntoExistingOrder('', '', '', '', 0, ''),
  ),
  updateTopupExistingOrder: toggle(
    dashboard('initiateUpdateTopupExistingOrder'),
    updateTopupExistingOrder,
    action.initiateUpdateTopupExistingOrderFunc(),
    action.updateTopupIntoExistingOrder('', '', '', '', 0, ''),
  ),
  updateOrderGuests: flag(({ init }) => init.initiateUpdateGuests, updateOrderGuests, {
    type: ActionTypes.INIT_UPDATE_GUESTS,
    payload: false,
  }),
}
