import { createContext, useContext, useSyncExternalStore } from 'react'
import { useAppSelector } from '../../store'
import type { OrderTaking, Taking } from './OrderTaking'
import { selectParticulars, type Answers } from './particulars'

export const OrderTakingContext = createContext<OrderTaking | null>(null)

/** What the parts of the order-taking screen ask for an order through. */
export const useOrderTaking = (): OrderTaking => useContext(OrderTakingContext)!

/** Watches one thing about the order that is being taken. */
export function useTaking<T>(read: (state: Taking) => T): T {
  const taking = useOrderTaking()
  return useSyncExternalStore(taking.subscribe, () => read(taking.state))
}

export function useParticulars(): Answers {
  const { addItemOrderInfo } = useOrderTaking()
  const entered = useTaking((state) => state.entered)
  return useAppSelector((state) => selectParticulars(state, addItemOrderInfo, entered))
}
