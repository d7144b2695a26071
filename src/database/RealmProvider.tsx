import { createContext, useContext, useEffect, useState, type ReactNode } from 'react'
import { reportFailure } from '../platform/reportFailure'
import { after } from '../platform/timers'
import { useAppSelector, useAppStore } from '../store'
import { FirstDownload } from './FirstDownload'
import type { Realm } from './realm'
import { openRestaurantRealm, type OpenRestaurant } from './restaurantRealm'

const RealmContext = createContext<OpenRestaurant | null>(null)

/** A database that is there opens sooner than this. */
const patience = 1000

/** Opens the restaurant's database once and hands it to everything below; until then it shows the fallback. */
export function RealmProvider({ fallback, children }: { fallback: ReactNode; children: ReactNode }) {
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

  if (restaurant) return <RealmContext value={restaurant}>{children}</RealmContext>
  return (
    <>
      {(isWaiting || isDownloading) && <FirstDownload />}
      {fallback}
    </>
  )
}

export const useRealm = (): Realm => useRestaurant().realm

/** Whose data this device holds. */
export const useSyncProfile = (): OpenRestaurant['profile'] => useRestaurant().profile

function useRestaurant(): OpenRestaurant {
  const restaurant = useContext(RealmContext)
  if (!restaurant) throw new Error('The database is only open below a RealmProvider')
  return restaurant
}
