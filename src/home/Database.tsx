import { useCallback, useState } from 'react'
import { UpdateDeviceInfo } from '../access/UpdateDeviceInfo'
import { RealmComponent, type Payer } from '../database'
import { printOwed, usePrint } from '../print'
import { useAppSelector, useAppStore, type RootState, type StoredSession } from '../store'
import { useDelay } from '../ui'

/** By then the session has been restored and the first screens stand. */
const startsAfter = 3000

/** Draws nothing: it starts the database, and registers this device in it once the restaurant is known. */
export function Database({ session }: { session: StoredSession }) {
  const store = useAppStore()
  const print = usePrint()
  const isRegistrationDue = useAppSelector(selectIsRegistrationDue)
  const [isStarted, setStarted] = useState(false)
  useDelay(startsAfter, () => setStarted(true))
  const pay = useCallback<Payer>((debt) => printOwed(store, debt), [store])
  const openDrawer = () => void print({ kind: 'openDrawerOnly' })
  return (
    <>
      {isStarted && <RealmComponent loggedInHQ_ID_Local={session.loggedInHQ_ID} openDrawer={openDrawer} pay={pay} />}
      {isRegistrationDue && <UpdateDeviceInfo />}
    </>
  )
}

const selectIsRegistrationDue = ({ realmReducer: data }: RootState) =>
  !data.isDeviceEntryUpdate && data.restaurantDetail !== null && data.restaurantDevicesSyncStatus
