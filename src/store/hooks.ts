import { bindActionCreators } from '@reduxjs/toolkit'
import { useMemo } from 'react'
import { useDispatch, useSelector } from 'react-redux'
import { ActionCreators } from './actions'
import type { AppDispatch, RootState } from './configureStore'

export const useAppDispatch = useDispatch.withTypes<AppDispatch>()
export const useAppSelector = useSelector.withTypes<RootState>()

/** Every action creator, bound to the store: calling one dispatches its action. */
export function useActions(): typeof ActionCreators {
  const dispatch = useAppDispatch()
  return useMemo(() => bindActionCreators(ActionCreators, dispatch), [dispatch])
}
