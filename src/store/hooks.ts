import { bindActionCreators } from '@reduxjs/toolkit'
import { useMemo } from 'react'
import { useDispatch, useSelector, useStore } from 'react-redux'
import { ActionCreators } from './actions'
import type { AppDispatch, AppStore, RootState } from './rootReducer'
import { wholeOf } from './views'

export const useAppDispatch = useDispatch.withTypes<AppDispatch>()
export const useAppSelector = useSelector.withTypes<RootState>()
/** For what is read when something happens, and needs no redraw before. */
export const useAppStore = (): AppStore => wholeOf(useStore() as AppStore)

/** Every action creator, bound to the store: calling one dispatches its action. */
export function useActions(): typeof ActionCreators {
  const dispatch = useAppDispatch()
  return useMemo(() => bindActionCreators(ActionCreators, dispatch), [dispatch])
}
