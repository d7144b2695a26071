import { useRef, useState } from 'react'
import { wait } from '../../platform/timers'
import { useAppStore } from '../../store'
import { setPopupVisible, type PopupFlag } from '../../store/popup'
import type { Tender } from '../paymentRecords'
import { takePayment } from '../takePayment'
import { useDue } from './useDue'

/**
 * For a popup that takes one payment: the first press counts until it has failed. Once it is stored the popup closes,
 * at once or after `lingering` milliseconds.
 */
export function useOnePayment(flag: PopupFlag, lingering = 0) {
  const store = useAppStore()
  // The popup's figures stand still while its payment is being stored.
  const [dueAtPress, setDueAtPress] = useState<number | null>(null)
  const figures = useDue(flag, dueAtPress)
  const isPressed = useRef(false)
  const close = () => void store.dispatch(setPopupVisible(flag, false))

  const pay = async (tender: Tender) => {
    if (isPressed.current || !store.getState().popup[flag]) return
    isPressed.current = true
    setDueAtPress(figures.due)
    if (await takePayment(store, tender)) {
      if (lingering) await wait(lingering)
      close()
    }
    isPressed.current = false
    setDueAtPress(null)
  }
  const isBusy = dueAtPress !== null
  return { ...figures, isBusy, pay, close: () => (isBusy ? undefined : close()) }
}
