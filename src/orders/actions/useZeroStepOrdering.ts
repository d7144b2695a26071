/*
 * Ties the order on screen to its automatic completion: an effect checks the bill and the current
 * tab, then takes the `completePaid` step.
 */
import { useEffect } from 'react'
import { AppConstants } from '../../common/appConstants'
import { isPaidExactly } from '../../common/orderStatus'
import { useRealm, type Realm } from '../../database'
import type { Bill, Order } from '../../database/schema'
import { reportFailure } from '../../platform/reportFailure'
import { takeStep } from '../../shared/takeStep'
import { useAppStore, type AppStore } from '../../store'

/** Where the restaurant wants no steps, the shown order of the running tab completes itself once it is paid. */
export function useZeroStepOrdering(order: Order, bill: Bill): void {
  const store = useAppStore()
  const realm = useRealm()
  // A new order or bill record runs the check again, so a payment that arrives while the order is
  // shown is noticed.
  useEffect(() => completeIfPaid(store, realm, order, bill), [store, realm, order, bill])
}

export function completeIfPaid(store: AppStore, realm: Realm, order: Order, bill: Bill): void {
  if (!isPaidExactly(bill) || store.getState().dashboard.orderTab !== AppConstants.RUNNING_TAB) return
  // An error is reported and goes no further; otherwise it would escape from the effect into
  // React.
  try {
    takeStep(store, realm, order, 'completePaid')
  } catch (error) {
    reportFailure('Error in zero-step ordering:', error)
  }
}
