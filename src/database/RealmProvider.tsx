import { useEffect, useState, type ReactNode } from 'react'
import { reportFailure } from '../platform/reportFailure'
import { after } from '../platform/timers'
import { useAppSelector, useAppStore } from '../store'
import type { Realm } from './engine/realm'
import { openFor, openRestaurantRealm, type OpenRestaurant } from './restaurantRealm'

/** A database that is on the device opens in less time than this; after it the download is shown. */
const patience = 1000

interface RealmProviderProps {
  fallback: ReactNode
  /** Also shown while a new device fetches its data. */
  download: ReactNode
  children: ReactNode
}

/** Opens the restaurant's database once and gives it to every screen. Until then it shows `fallback`. */
export function RealmProvider({ fallback, download, children }: RealmProviderProps) {
  const store = useAppStore()
  const [restaurant, setRestaurant] = useState<OpenRestaurant | null>(null)
  const [isWaiting, setIsWaiting] = useState(false)
  const isDownloading = useAppSelector(({ dashboard }) => dashboard.syncProgress > 0)

  useEffect(() => {
    const opening = openRestaurantRealm(store).catch((error: unknown) => {
      reportFailure('The database does not open', error)
      return null
    })
    const stopWaiting = after(patience, () => setIsWaiting(true))
    void opening.then((opened) => {
      stopWaiting()
      setRestaurant(opened)
      setIsWaiting(!opened)
    })
    return () => {
      stopWaiting()
      void opening.then((opened) => opened?.realm.close())
    }
  }, [store])

  if (restaurant) return children
  return (
    <>
      {(isWaiting || isDownloading) && download}
      {fallback}
    </>
  )
}

export const useRealm = (): Realm => useRestaurant().realm

/** The restaurant and account whose data this device holds. */
export const useSyncProfile = (): OpenRestaurant['profile'] => useRestaurant().profile

function useRestaurant(): OpenRestaurant {
  const restaurant = openFor.get(useAppStore())
  if (!restaurant) throw new Error('No RealmProvider has opened the database yet')
  return restaurant
}
