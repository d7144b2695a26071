/*
 * Keeps the count of notes and coins in the store as a list of face values, and derives single
 * counts and the sum from it. While the store holds no list, the country's own stands in.
 */
import { AppConstants } from '../../common/appConstants'
import { roundUptoN } from '../../common/money'
import { ActionCreators, type AppStore, type DenominationCount, type RootState } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'

const { MY_DENOM, ID_DENOM } = AppConstants

/** The coins and notes of the restaurant's country, smallest first and none counted. */
export const selectCoinsAndNotes = (state: RootState): readonly DenominationCount[] =>
  selectCountry(state) === 'MY' ? MY_DENOM : ID_DENOM

export const selectDenominations = (state: RootState): readonly DenominationCount[] =>
  state.realmReducer.denominations ?? selectCoinsAndNotes(state)

export const selectCount = (state: RootState, faceValue: string): number =>
  selectDenominations(state).find(({ value }) => value === faceValue)?.count ?? 0

/** Null while nothing is counted. */
export function selectCountedSum(state: RootState): number | null {
  const sum = selectDenominations(state).reduce((total, { value, count }) => total + Number(value) * count, 0)
  // A total of 0 turns into null too, so a list whose counts are all back at 0 reads as uncounted.
  return roundUptoN(sum) || null
}

/** A note or coin that is counted back to 0 leaves the list. */
export function setCount({ getState, dispatch }: AppStore, value: string, count: number): void {
  const list = selectDenominations(getState())
  const place = list.findIndex((each) => each.value === value)
  const { key } = selectCoinsAndNotes(getState()).find((each) => each.value === value)!
  const counted = count > 0 ? [{ key, value, count }] : []
  // A listed value is replaced where it stands; one that left the list at 0 is appended when
  // counted again. toSpliced copies, so the constant lists stay unchanged.
  dispatch(ActionCreators.setDenominations(place < 0 ? [...list, ...counted] : list.toSpliced(place, 1, ...counted)))
}

export function clearCounts({ dispatch }: AppStore): void {
  dispatch(ActionCreators.setDenominations(null))
}
