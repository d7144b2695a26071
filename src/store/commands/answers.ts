import type { AppDispatch } from '../rootReducer'

/** The jobs of the database that somebody waits for. Its table of jobs must have each of them, or nobody would answer. */
export type AnsweredJob =
  | 'createOrderDetailAndBilling'
  | 'paymentAddition'
  | 'paymentDeletion'
  | 'updateDiscountCurrentCart'
  | 'updateOrderGuests'

type Asker = { job: AnsweredJob; answer(isStored: boolean): void }

/** Who waits for a job, store by store. */
const askers = new WeakMap<AppDispatch, Asker[]>()

/** True once the job's write is in the store's lists; false when it has failed, of which staff have been told. */
export function answerOf(dispatch: AppDispatch, job: AnsweredJob): Promise<boolean> {
  return new Promise((answer) => askers.set(dispatch, [...(askers.get(dispatch) ?? []), { job, answer }]))
}

/** For a job that begins: what answers all who have asked for it so far. */
export function takeAskers(dispatch: AppDispatch, job: string): (isStored: boolean) => void {
  const all = askers.get(dispatch) ?? []
  askers.set(
    dispatch,
    all.filter((asker) => asker.job !== job),
  )
  return (isStored) => {
    for (const asker of all) if (asker.job === job) asker.answer(isStored)
  }
}
