import { reportFailure } from '../platform/reportFailure'
import { storage, type StorageKey } from '../platform/storage'
import { ActionTypes } from './actions'
import type { ActionNamed, BackgroundFlows } from './backgroundFlows'
import type { RootState } from './rootReducer'
import { selectOrderNoPrefix } from './selectors/orderNoPrefix'

/** The last order sequence and number outlive a restart, so that the next order goes on counting. */
export function authSagaWatcher(flows: BackgroundFlows): void {
  flows.start(ActionTypes.SET_SAVED_ORDER_SEQ, setSavedOrderSeqSaga)
  flows.start(ActionTypes.SET_SAVED_ORDER_NO, setSavedOrderNoSaga)
}

export function setSavedOrderSeqSaga({ savedOrderSeq }: ActionNamed<'SET_SAVED_ORDER_SEQ'>): Promise<void> {
  return keep('lastSavedOrderSeq', savedOrderSeq, 'The order sequence was not stored')
}

export function setSavedOrderNoSaga(
  { savedOrderNo }: ActionNamed<'SET_SAVED_ORDER_NO'>,
  { getState }: { getState(): RootState },
): Promise<void> {
  return keep(orderNoKey(getState()), savedOrderNo, 'The order number was not stored')
}

/** Each code of each restaurant has its own, which stays when the device logs out: a number is given only once. */
export function orderNoKey(state: RootState): StorageKey {
  const prefix = selectOrderNoPrefix(state)
  return prefix ? `lastSavedOrderNo ${prefix}` : 'lastSavedOrderNo'
}

async function keep(key: StorageKey, value: string, failure: string): Promise<void> {
  if (!value) return
  await storage.set(key, JSON.stringify(value)).catch((error: unknown) => reportFailure(failure, error))
}
