import { useEffect, useEffectEvent, useState } from 'react'
import { sum } from '../billing/amounts'
import { AppConstants } from '../common/appConstants'
import { nowInSeconds } from '../common/clock'
import { roundUptoN } from '../common/money'
import { isReceived } from '../common/orderStatus'
import type { Payment } from '../database/schema'
import { string } from '../i18n'
import { customerDisplay } from '../platform/customerDisplay'
import { secondsToPay } from '../shared/cardTerminalPayments'
import { ActionTypes, useAppSelector, useAppStore, type AppStore, type RootState } from '../store'
import { setPopupVisible } from '../store/popup'
import { printAfterSettling } from './printBill'
import { paidOfDue, selectSettlement } from './settlement'

/** For the popup in which a guest pays by QRIS: it closes when the server has recorded this invoice as paid. */
export function useQrisWatch(invoiceNumber: string): void {
  useQrPayment(
    'openWebviewPopupVisible',
    ({ payment_channel, payment_id }) => payment_channel === AppConstants.kQris && payment_id === invoiceNumber,
  )
}

/**
 * The same for a DuitNow code, whose payment has no id that we know: any counts that wasn't there at the opening. While
 * something is still due, it was for another till's code, and the guest here gets one for the rest.
 */
export function useDuitNowWatch(): void {
  const store = useAppStore()
  const [known] = useState(() => new Set(receivedPayments(store.getState()).map(({ payment_id }) => payment_id)))
  const isSettled = useAppSelector((state) => selectSettlement(state).due === 0)
  useQrPayment(
    'duitNowVisible',
    ({ payment_channel, payment_id }) =>
      isSettled && duitNowChannels.includes(payment_channel) && !known.has(payment_id),
  )
}

/**
 * What staff must know before a guest scans a code: when an old copy of the server's data was put back, the server has
 * forgotten earlier codes, and whether they were paid.
 */
export const useCodeDoubt = (): string | undefined =>
  useAppSelector(({ dashboard: { serverPutBackAt } }) =>
    serverPutBackAt && nowInSeconds() - serverPutBackAt < secondsToPay ? string('guestMayHavePaid') : undefined,
  )

/** What follows a payment that the server has recorded. The success popup comes by itself once nothing is due. */
export function finishOnlinePayment(store: AppStore): void {
  const settlement = selectSettlement(store.getState())
  store.dispatch({ type: ActionTypes.SET_PAYMENT_SUCCESS, payload: true })
  if (settlement.kind === 'merged') {
    const payload = roundUptoN(sum(settlement.bills, paidOfDue))
    store.dispatch({ type: ActionTypes.SET_MERGE_PAID_BALANCE, payload })
  }
  printAfterSettling(store, settlement)
}

/** On any of the bills that are being settled; failed, deleted and hidden ones never count. */
export const receivedPayments = (state: RootState): Payment[] =>
  selectSettlement(state).bills.flatMap(({ payments }) => payments.filter(isReceived))

/**
 * Changes with every payment that is taken at this till, and for every guest. What staff have typed is for one turn:
 * nothing that others do to the bill ends it.
 */
export const paymentTurn = (state: RootState): string => {
  const isFromHere = ({ device_id, code }: Payment) =>
    device_id === state.dashboard.deviceIdentifier || (code !== null && code === state.payments.voucherCode)
  return `${receivedPayments(state).filter(isFromHere).length} ${state.payments.guestId}`
}

const duitNowChannels: unknown[] = [AppConstants.duit_channel_id, AppConstants.duit_channel_id_new]

function useQrPayment(popup: 'openWebviewPopupVisible' | 'duitNowVisible', isAwaited: (payment: Payment) => boolean) {
  const store = useAppStore()
  const hasArrived = useAppSelector((state) => receivedPayments(state).some(isAwaited))
  const announce = useEffectEvent(() => {
    store.dispatch(setPopupVisible(popup, false))
    finishOnlinePayment(store)
    executeIminCommands()
  })
  useEffect(() => {
    if (hasArrived) announce()
  }, [hasArrived])
}

/** Tells the guest, on the display that faces them. */
function executeIminCommands(): void {
  customerDisplay.clear()
  customerDisplay.showLines(string('payment'), string('successful'))
}
