import type { ChosenOption } from '../billing/dishes'
import type { Cart, ChosenAddOn } from '../database/schema'
import { defineSlice } from './defineSlice'
import type { ChosenTable } from './records'

/**
 * The cart that is being built and the commands that change it. A screen first fills a job's fields and then
 * turns its flag; the database does the work, and a fresh copy arrives in `currentCart`.
 */
export const cart = defineSlice(
  () => ({
    currentCartId: '',
    currentCart: null as Cart | null,

    initiateNewCartCreate: false,
    initiateDeleteCart: false,

    initiateUpdateCartItem: false,
    updateCartItemAction: '',
    /** The menu item's `_id` when a dish is added, else the line's `cart_item_id`. */
    updateCartItemId: '',
    updateCartItemQuantity: null as number | null,

    initiateAddOrCreateOpenItemIntoCart: false,
    /** True: an existing open item was picked; false: a new one is to be made. */
    addOrCreateBool: false,
    addOrCreateOpenItemIdOrName: '',
    addOrCreateOpenItemPrice: '',
    addOrCreateOpenItemQuantity: '',
    addOrCreateOpenItemKitchenCounterIDs: '',

    initiateAddInstructionsIntoCurrentCart: false,
    initiateRemoveInstructionsIntoCurrentCartItem: false,
    removeInstructionCartItemId: '',
    addInstructionCartItemId: [] as string[],
    addInstructionNote: '',

    initiateCreateOrderDetail: false,
    orderPax: 0,
    orderCustomerDialCode: '',
    orderCustomerPhoneNumber: '',
    orderCustomerName: '',
    orderTableDetail: null as ChosenTable | null,
    /** The running order that takes the cart as a further batch; empty for a new order. */
    orderExistingOrderId: '',
    orderSkipServiceCharge: 0,
    orderSkipPackagingCharge: 0,

    initiateAddVariantAddonItemIntoCart: false,
    addAddonVariantMenuItemId: '',
    addAddonVariantItemQuantity: 1,
    addAddonVariantItemVariations: null as readonly ChosenOption[] | null,
    addAddonVariantItemAddons: null as readonly ChosenAddOn[] | null,
    addAddonVariantItemPrice: null as number | null,

    initiateUpdateDiscountIntoCurrentCart: false,
    initiateUpdateTopupIntoCurrentCart: false,
    updateDiscountIntoCurrentCartCouponID: '',
    updateDiscountIntoCurrentCartCouponName: '',
    updateDiscountIntoCurrentCartCouponDType: '',
    updateDiscountIntoCurrentCartCouponDValue: 0,
    updateDiscountIntoCurrentCartCouponReason: '',
    updateDiscountIntoCurrentCartIsSelectFromPreset: false,
    updateTopupIntoCurrentCartCouponID: '',
    updateTopupIntoCurrentCartCouponName: '',
    updateTopupIntoCurrentCartCouponDType: '',
    updateTopupIntoCurrentCartCouponDValue: 0,
    updateTopupIntoCurrentCartCouponReason: '',
    updateTopupIntoCurrentCartIsSelectFromPreset: false,

    initiateAddRemoveCartItemDiscount: false,
    addRemoveItemDiscountOnCartItemId: '',
    addRemoveItemDiscountCartOption: false,
    addRemoveItemDiscountCartAmount: 0,
    addRemoveItemDiscountCartQty: 0,
    addRemoveItemDiscountCartReason: '',
    addRemoveItemDiscountCartType: '',
  }),
  {
    INITIATE_NEW_CART_CREATE: { toggle: 'initiateNewCartCreate', creator: 'initiateNewCartCreateFunc' },
    SET_CURRENT_ID: { fields: ['currentCartId'], creator: 'setCurrentCartId' },
    INITIATE_DELETE_CART: {
      toggle: 'initiateDeleteCart',
      set: { currentCartId: '', currentCart: null },
      creator: 'initiateDeleteCurrentCartFunc',
    },
    SET_CURRENT_CART: { fields: ['currentCart'], creator: 'setCurrentCart' },

    INITIATE_UPDATE_CART: { toggle: 'initiateUpdateCartItem', creator: 'initiateUpdateCurrentCartFunc' },
    UPDATE_CART_ITEM: {
      fields: ['updateCartItemAction', 'updateCartItemId'],
      optional: ['updateCartItemQuantity'],
      creator: 'updateCartItemFunc',
    },

    INITIATE_ADD_OR_CREATE_OPEN_ITEM_INTO_CART: {
      toggle: 'initiateAddOrCreateOpenItemIntoCart',
      creator: 'initiateAddOrCreateOpenItemIntoCartFunc',
    },
    ADD_OR_CREATE_OPEN_ITEM_INTO_CART: {
      fields: [
        'addOrCreateBool',
        'addOrCreateOpenItemIdOrName',
        'addOrCreateOpenItemPrice',
        'addOrCreateOpenItemQuantity',
        'addOrCreateOpenItemKitchenCounterIDs',
      ],
      creator: 'addOrCreateOpenItemIntoCartFunc',
    },

    INITIATE_ADD_INSTRUCTIONS_INTO_CURRENT_CART: {
      toggle: 'initiateAddInstructionsIntoCurrentCart',
      creator: 'initiateAddInstructionIntoCurrentCartFunc',
    },
    ADD_INSTRUCTIONS_INTO_CURRENT_CART: {
      fields: ['addInstructionCartItemId', 'addInstructionNote'],
      creator: 'addInstructionIntoCurrentCart',
    },
    INITIATE_REMOVE_INSTRUCTIONS_INTO_CURRENT_CART_ITEM: {
      toggle: 'initiateRemoveInstructionsIntoCurrentCartItem',
      creator: 'initiateRemoveInstructionIntoCurrentCartItemFunc',
    },
    REMOVE_INSTRUCTIONS_INTO_CURRENT_CART_ITEM: {
      fields: ['removeInstructionCartItemId'],
      creator: 'removeInstructionIntoCurrentCartItem',
    },

    INITIATE_CREATE_ORDER_DETAIL: { toggle: 'initiateCreateOrderDetail', creator: 'initiateCreateOrderDetailFunc' },
    CREATE_ORDER_DETAIL_OBJECT: {
      fields: [
        'orderPax',
        'orderCustomerDialCode',
        'orderCustomerPhoneNumber',
        'orderCustomerName',
        'orderTableDetail',
        'orderExistingOrderId',
        'orderSkipServiceCharge',
        'orderSkipPackagingCharge',
      ],
      creator: 'createOrderDetailObjectFunc',
    },

    INITIATE_ADD_VARIANT_ADDON_ITEM_TO_CART: {
      toggle: 'initiateAddVariantAddonItemIntoCart',
      creator: 'initiateAddVariantAddonItemToCartFunc',
    },
    ADD_VARIANT_ADDON_ITEM_TO_CART: {
      fields: [
        'addAddonVariantMenuItemId',
        'addAddonVariantItemQuantity',
        'addAddonVariantItemVariations',
        'addAddonVariantItemAddons',
      ],
      optional: ['addAddonVariantItemPrice'],
      creator: 'addVariantAddonItemToCartFunc',
    },

    INITIATE_UPDATE_DISCOUNT_INTO_CURRENT_CART: {
      toggle: 'initiateUpdateDiscountIntoCurrentCart',
      creator: 'initiateUpdateDiscountIntoCurrentCartFunc',
    },
    UPDATE_DISCOUNT_INTO_CURRENT_CART: {
      fields: [
        'updateDiscountIntoCurrentCartCouponID',
        'updateDiscountIntoCurrentCartCouponName',
        'updateDiscountIntoCurrentCartCouponDType',
        'updateDiscountIntoCurrentCartCouponDValue',
        'updateDiscountIntoCurrentCartCouponReason',
        'updateDiscountIntoCurrentCartIsSelectFromPreset',
      ],
      creator: 'updateDiscountIntoCurrentCart',
    },
    INITIATE_UPDATE_TOPUP_INTO_CURRENT_CART: {
      toggle: 'initiateUpdateTopupIntoCurrentCart',
      creator: 'initiateUpdateTopupIntoCurrentCartFunc',
    },
    UPDATE_TOPUP_INTO_CURRENT_CART: {
      fields: [
        'updateTopupIntoCurrentCartCouponID',
        'updateTopupIntoCurrentCartCouponName',
        'updateTopupIntoCurrentCartCouponDType',
        'updateTopupIntoCurrentCartCouponDValue',
        'updateTopupIntoCurrentCartCouponReason',
        'updateTopupIntoCurrentCartIsSelectFromPreset',
      ],
      creator: 'updateTopupIntoCurrentCart',
    },

    INITIATE_ADD_REMOVE_DISCOUNT_CART_ITEM: {
      toggle: 'initiateAddRemoveCartItemDiscount',
      creator: 'initiateAddRemoveDiscountOnCartItemFunc',
    },
    ADD_REMOVE_DISCOUNT_CART_ITEM: {
      fields: [
        'addRemoveItemDiscountOnCartItemId',
        'addRemoveItemDiscountCartOption',
        'addRemoveItemDiscountCartAmount',
        'addRemoveItemDiscountCartQty',
        'addRemoveItemDiscountCartReason',
        'addRemoveItemDiscountCartType',
      ],
      creator: 'addRemoveDiscountOnCartItem',
    },
  },
)

export const CartActions = cart.creators
