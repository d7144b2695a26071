import { useEffect, useEffectEvent, useState } from 'react'
import { changeSession } from '../shared/changeSession'
import { ActionTypes, useAppSelector, useAppStore, type CountryLng, type StoredSession } from '../store'
import type { Covers, Host, HostedPage } from './hostedPage'
import { createHostedPage, startHosting } from './hosting'
import { logOut } from './logOut'

interface Start {
  countryLng?: CountryLng
  /** The session as it is stored. */
  loggedInData?: string
  /** Whether a stored session is one that this host can work with. */
  isUsable(session: Partial<StoredSession>): boolean
  componentId?: string
}

const uncovered: Covers = { isBusy: false, isPrinting: false, hasLoadError: false, isLoggingOut: false }

/** Hosts the page for as long as the component lives. */
export function useHostedPage(createHost: () => Host, start: Start, atFirst?: Partial<Covers>) {
  const store = useAppStore()
  const [covers, setCovers] = useState({ ...uncovered, ...atFirst })
  const [page] = useState(() =>
    createHostedPage(store, createHost(), (change) => setCovers((before) => ({ ...before, ...change }))),
  )
  const begin = useEffectEvent(() => {
    restoreSession(page, start)
    return startHosting(page)
  })
  useEffect(() => begin(), [])

  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const reloadIfFailed = useEffectEvent(() => covers.hasLoadError && page.frame.reload())
  useEffect(() => void (isOnline && reloadIfFailed()), [isOnline])
  return { page, covers }
}

function restoreSession(page: HostedPage, { countryLng, loggedInData, isUsable, componentId }: Start): void {
  if (countryLng) page.store.dispatch({ type: ActionTypes.SET_COUNTRY_AND_LANG, payload: countryLng })
  if (loggedInData === undefined) return
  const session: Partial<StoredSession> = JSON.parse(loggedInData)
  if (isUsable(session)) changeSession(page.store, session)
  else logOut(page, componentId)
}
