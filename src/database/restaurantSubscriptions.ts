/*
 * Lists what a device subscribes to, one entry per collection, each with a filter on the
 * restaurant, its group or nothing. Collections that grow by the day also have a lower bound on
 * their ids, counted from 05:30 of the day before. Where an entry has a lasting rule as well, that
 * rule stands beside the bound for older records that still matter.
 */
import { openItemStatus } from '../billing/dishes'
import type { Subscription } from './engine/subscription'
import { lastingBills, lastingCash, lastingOrders, lastingStays } from './lasting'
import * as schema from './schema'
import { objectIdAt } from './schema/objectId'

/** The id from which on records count that were made since 05:30 of so many days before a time. */
export function getObjectIdFromDate(days: number, time: number): string {
  // Zero days give an empty id, not 05:30 of today.
  if (!days) return ''
  const start = new Date(time)
  // Works in the device's local time and crosses month ends: one day before 1 May is 30 April.
  start.setDate(start.getDate() - days)
  // Any time within one calendar day gives the same id. For one day back, 00:10 and 23:50 on 10
  // May both lead to 05:30 on 9 May, so the span varies from 18.5 to about 42.5 hours.
  start.setHours(5, 30, 0, 0)
  return objectIdAt(start.getTime())
}

/**
 * All that a device holds: the restaurant's menu, staff and settings, what has happened since yesterday, and what hasn't
 * ended.
 */
export function restaurantSubscriptions(restaurantId: string, hqId: string): Subscription[] {
  const ofRestaurant = { restaurant_id: restaurantId }
  const ofGroup = { hq_id: hqId }
  // Passed on as a function of the time, so the bound isn't fixed when the list is built.
  const since = (time: number) => getObjectIdFromDate(1, time)
  const all = {}
  // Orders and bills share the bound and are both tied by order_id; they differ only in which
  // older ones last.
  const orders = { since, tiedBy: 'order_id', comesBack: all, lasting: lastingOrders }
  const bills = { since, tiedBy: 'order_id', comesBack: all, lasting: lastingBills }
  // The field that holds the restaurant's id varies: tables and item images use rest_id, carts
  // current_restaurant_id. Roles, staff and attendance are filtered by group instead, and payment
  // configs not at all. Carts have a bound but no lasting rule.
  return [
    { name: 'restaurantDetailSyncSubscription', type: schema.rd, where: { id: restaurantId } },
    { name: 'restaurantDeviceSyncSubscription', type: schema.restaurant_device, where: ofRestaurant, comesBack: all },
    { name: 'categorySyncSubscription', type: schema.category, where: ofRestaurant },
    { name: 'addOnsFlatSyncSubscription', type: schema.add_ons_flat, where: ofRestaurant },
    {
      name: 'menuItemSyncSubscription',
      type: schema.menu_items,
      where: ofRestaurant,
      comesBack: { status: openItemStatus },
    },
    { name: 'orderDetailSyncSubscription', type: schema.order_detail, where: ofRestaurant, ...orders },
    { name: 'cashMgtSyncSubscription', type: schema.cash_mgt, where: ofRestaurant, comesBack: all },
    {
      name: 'cashMgtEntrySyncSubscription',
      type: schema.cash_mgt_entry,
      where: ofRestaurant,
      since,
      lasting: lastingCash,
      comesBack: all,
    },
    { name: 'kitchenCounterSyncSubscription', type: schema.kitchen_counter, where: ofRestaurant },
    { name: 'orderBillingSyncSubscription', type: schema.order_billing, where: ofRestaurant, ...bills },
    {
      name: 'orderCartSyncSubscription',
      type: schema.oc,
      where: { current_restaurant_id: restaurantId },
      since,
      comesBack: all,
    },
    { name: 'rolePermissionSyncSubscription', type: schema.role_permission, where: ofGroup },
    { name: 'mogFlatSyncSubscription', type: schema.mog_flat, where: ofRestaurant },
    { name: 'restaurantUserSyncSubscription', type: schema.restaurant_user, where: ofGroup },
    {
      name: 'staffAttendanceSyncSubscription',
      type: schema.staff_attendance,
      where: ofGroup,
      since,
      lasting: lastingStays,
      comesBack: all,
    },
    { name: 'subCategorySyncSubscription', type: schema.sub_category, where: ofRestaurant },
    { name: 'paymentConfigSyncSubscription', type: schema.payment_config, where: {} },
    { name: 'tableSyncSubscription', type: schema.table, where: { rest_id: restaurantId } },
    { name: 'discountSyncSubscription', type: schema.discount, where: ofRestaurant },
    { name: 'itemImageSyncSubscription', type: schema.item_image, where: { rest_id: restaurantId } },
    { name: 'cashReportSyncSubscription', type: schema.cash_report, where: ofRestaurant, comesBack: all },
    { name: 'userCouponSyncSchemaSubscription', type: schema.user_coupon, where: ofRestaurant, comesBack: all },
  ]
}
