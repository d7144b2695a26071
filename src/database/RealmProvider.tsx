import { createContext, useContext, useEffect, useState, type ReactNode } from 'react'
import { openRealm } from './openRealm'
import type { Realm } from './realm'

const RealmContext = createContext<Realm | null>(null)

/** Opens the user's database once and hands it to everything below; until then it shows the fallback. */
export function RealmProvider({ fallback, children }: { fallback: ReactNode; children: ReactNode }) {
  const [realm, setRealm] = useState<Realm | null>(null)
  useEffect(() => {
    void openRealm().then(setRealm)
  }, [])
  return realm ? <RealmContext value={realm}>{children}</RealmContext> : fallback
}

export function useRealm(): Realm {
  const realm = useContext(RealmContext)
  if (!realm) throw new Error('useRealm needs a RealmProvider above it')
  return realm
}
