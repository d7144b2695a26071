import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import { useBackPress } from '../../platform/backPress'
import { useKeyPress } from '../../platform/keyPress'
import { useIsModalOpen } from '../../platform/Modal'
import { navigation } from '../../platform/navigation'
import { ActionTypes, useAppStore, useIsOpen } from '../../store'

/**
 * Only a tap on the line unfolds the list. Another screen, a popup and the last answer fold it too; the step that a popup
 * asks for is finished first.
 */
export function useUnfolding(count: number, isOffline: boolean) {
  const screen = useSyncExternalStore(navigation.onChange, shownScreen)
  const isCovered = useIsModalOpen()
  const isLocked = useIsOpen('LockScreen')
  const isLeftAlone = useIsOpen('TimeoutScreen')
  const mayUnfold = (count > 0 || isOffline) && !isCovered && !isLocked && !isLeftAlone
  const [unfolded, setUnfolded] = useState<{ screen?: number; count: number } | null>(null)
  if (unfolded) {
    const isAnswered = unfolded.count > 0 && count === 0
    if (!mayUnfold || isAnswered || unfolded.screen !== screen) setUnfolded(null)
    else if (unfolded.count !== count) setUnfolded({ screen, count })
  }

  const isUnfolded = unfolded !== null
  const fold = () => {
    setUnfolded(null)
    return true
  }
  useBackPress(fold, isUnfolded)
  useKeyPress((key) => key === 'Escape' && fold(), isUnfolded)
  useAdviceRead(isUnfolded && isOffline)
  const unfold = () => setUnfolded({ screen, count })
  return { isUnfolded, fold, onPress: mayUnfold ? (isUnfolded ? fold : unfold) : undefined }
}

const shownScreen = () => navigation.stack().at(-1)?.serial

/** Whoever folds the advice has read it: the lock screen needn't show it any more. */
function useAdviceRead(isShown: boolean): void {
  const { getState, dispatch } = useAppStore()
  const onFolded = useEffectEvent(() => {
    if (!getState().user.netStatus) dispatch({ type: ActionTypes.SET_SHOW_BIG_BANNER, payload: false })
  })
  useEffect(() => (isShown ? () => onFolded() : undefined), [isShown])
}
