import { useMemo } from 'react'
import { Refusal } from '../common/orderEnding'
import { useRealm, type Realm } from '../database'
import type { CashEntry } from '../database/schema'
import { string, type TextKey } from '../i18n'
import { useBackPress } from '../platform/backPress'
import { tellFailure } from '../platform/tellFailure'
import { showToast } from '../platform/toast'
import { startPrinting } from '../print'
import { useAppStore, type AppStore } from '../store'
import { setPopupVisible, type PopupFlag } from '../store/popup'
import type { DrawerWrite } from './drawer'

/** This device, as far as cash is concerned. */
export interface Till {
  store: AppStore
  realm: Realm
}

export function useTill(): Till {
  const [store, realm] = [useAppStore(), useRealm()]
  return useMemo(() => ({ store, realm }), [store, realm])
}

/** A write is refused if another till was quicker. Staff have read so, and the form has nothing left to do. */
export type Outcome = 'written' | 'refused' | 'failed'

/** Writes an entry, says so and has its slip printed. */
export function enter(till: Till, write: DrawerWrite, entry: CashEntry, success: TextKey): Outcome {
  const outcome = tryWrite(till, write, entry)
  if (outcome === 'written') {
    showToast(string(success))
    void startPrinting(till.store, { kind: 'cashEntry', entry })
  }
  return outcome
}

export function tryWrite({ store, realm }: Till, write: DrawerWrite, entry: CashEntry): Outcome {
  try {
    realm.write((edit) => write(edit, store.getState(), entry))
    return 'written'
  } catch (error) {
    tellFailure(`The entry ${entry.type} is not written`, error)
    return error instanceof Refusal ? 'refused' : 'failed'
  }
}

export function hide({ dispatch }: AppStore, ...flags: PopupFlag[]): void {
  for (const flag of flags) dispatch(setPopupVisible(flag, false))
}

/** Back only hides a popup of these flags: its cross alone drops what has been counted for it. */
export function useHiding(...flags: PopupFlag[]): void {
  const store = useAppStore()
  useBackPress(() => {
    hide(store, ...flags)
    return true
  })
}
