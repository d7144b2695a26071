import { reportFailure } from '../platform/reportFailure'
import { storage, type StorageKey } from '../platform/storage'
import { ActionTypes } from './actions'
import type { ActionNamed, BackgroundFlows } from './backgroundFlows'

/** The last order sequence and number outlive a restart, so that the next order goes on counting. */
export function authSagaWatcher(flows: BackgroundFlows): void {
  flows.start(ActionTypes.SET_SAVED_ORDER_SEQ, setSavedOrderSeqSaga)
  flows.start(ActionTypes.SET_SAVED_ORDER_NO, setSavedOrderNoSaga)
}

export function setSavedOrderSeqSaga({ savedOrderSeq }: ActionNamed<'SET_SAVED_ORDER_SEQ'>): Promise<void> {
  return keep('lastSavedOrderSeq', savedOrderSeq, 'The order sequence was not stored')
}

export function setSavedOrderNoSaga({ savedOrderNo }: ActionNamed<'SET_SAVED_ORDER_NO'>): Promise<void> {
  return keep('lastSavedOrderNo', savedOrderNo, 'The order number was not stored')
}

async function keep(key: StorageKey, value: string, failure: string): Promise<void> {
  if (!value) return
  await storage.set(key, JSON.stringify(value)).catch((error: unknown) => reportFailure(failure, error))
}
