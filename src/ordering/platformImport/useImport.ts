import { useEffect, useState } from 'react'
import { openScreen, useAppStore } from '../../store'
import { chooseOrderType } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { selectOrderTypeList } from '../../store/selectors/orderTypes'
import { selectImportPlatform } from './platforms'
import { requestImport } from './requestImport'

/** What the two import popups can do. A reply that outlives its popup closes no other. */
export function useImport() {
  const store = useAppStore()
  const [platform] = useState(() => selectImportPlatform(store.getState())!)
  // Requests that nobody waits for would use up the window's few connections, which the printers need too.
  const [opening] = useState(() => new AbortController())
  useEffect(() => () => opening.abort(), [opening])

  const closeSyncPopups = () => {
    store.dispatch(setPopupVisible('foodPandaLoading', false))
    store.dispatch(setPopupVisible(platform.flag, false))
  }
  return {
    platform,
    closeSyncPopups,
    ask: (orderId?: string) =>
      requestImport(platform, store.getState().realmReducer.restaurantDetail?.id, orderId, opening.signal),
    closeAfter(milliseconds: number) {
      setTimeout(() => opening.signal.aborted || closeSyncPopups(), milliseconds)
    },
    /** Starts an order of the platform's type, or changes the type of the one that is being taken. */
    createManuallyHandler() {
      const entry = selectOrderTypeList(store.getState()).find(({ name }) => name === platform.name)
      closeSyncPopups()
      if (!entry) return
      chooseOrderType(store.dispatch, { entry: structuredClone(entry) })
      openScreen('MenuScreen')
    },
  }
}
