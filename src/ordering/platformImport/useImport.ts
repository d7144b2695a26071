import { useEffect, useRef, useState } from 'react'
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
  const isOpen = useRef(true)
  useEffect(() => () => void (isOpen.current = false), [])

  const closeSyncPopups = () => {
    store.dispatch(setPopupVisible('foodPandaLoading', false))
    store.dispatch(setPopupVisible(platform.flag, false))
  }
  return {
    platform,
    closeSyncPopups,
    ask: (orderId?: string) => requestImport(platform, store.getState().realmReducer.restaurantDetail?.id, orderId),
    closeAfter(milliseconds: number) {
      setTimeout(() => isOpen.current && closeSyncPopups(), milliseconds)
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
