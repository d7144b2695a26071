import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react'
import { StyleSheet, View } from 'react-native'
import { lineHeight } from '../../common/screen'
import { Colors, isTablet, u } from '../../common/theme'
import { useBackPress } from '../../platform/backPress'
import { flash } from '../../platform/flash'
import { useKeyPress } from '../../platform/keyPress'
import { useIsModalOpen } from '../../platform/Modal'
import { navigation } from '../../platform/navigation'
import { ActionTypes, useAppSelector, useAppStore, useIsOpen } from '../../store'
import { NoInternetBannerUI, Touchable } from '../../ui'
import { CreateOrderSound, soundNameOf } from '../orderSound'
import { NoticeList } from './NoticeList'
import { TaskLine } from './TaskLine'
import { useTasks, type TaskGroup } from './tasks'
import { createTeller } from './teller'

/**
 * What comes up by itself: one line at the top of every screen that staff work on, and the list that it unfolds. It covers
 * nothing, so it stays until somebody has dealt with it.
 */
export function Notices() {
  const isAtWork = useIsOpen('HomeScreen')
  return isAtWork && <LineAndList />
}

function LineAndList() {
  const groups = useTasks()
  const count = countOf(groups)
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const place = useTelling(groups)
  const { mayUnfold, isUnfolded, unfold, fold } = useUnfolding(count, count > 0 || !isOnline)
  const isLocked = useIsOpen('LockScreen')
  useAdviceRead(isUnfolded && !isOnline)
  const onPress = mayUnfold ? (isUnfolded ? fold : unfold) : undefined
  return (
    <>
      <View ref={place}>
        {count > 0 ? (
          <TaskLine
            groups={groups}
            count={count}
            isOnline={isOnline}
            isListed={isUnfolded || isLocked}
            isUnfolded={isUnfolded}
            onPress={onPress}
          />
        ) : (
          <NoInternetBannerUI onPress={onPress} isUnfolded={isUnfolded} />
        )}
      </View>
      {isUnfolded && (
        <View style={styles.over}>
          {/* Whoever wants the list away mustn't press what lies under it. */}
          <Touchable unseen aria-hidden tabIndex={-1} onPress={fold} style={styles.veil} />
          <View style={styles.list}>
            <NoticeList groups={groups} hasAdvice={!isOnline} />
          </View>
        </View>
      )}
    </>
  )
}

const countOf = (groups: readonly TaskGroup[]) => groups.reduce((count, { tasks }) => count + tasks.length, 0)

/** The same where nobody is on duty: it can be read, and nobody can answer. */
export function NoticesToRead() {
  const groups = useTasks()
  const hasAdvice = useAppSelector(({ user }) => !user.netStatus && user.showBigBanner)
  if (groups.length === 0 && !hasAdvice) return null
  return (
    <View style={!isTablet && styles.cover}>
      <NoticeList isReadOnly groups={groups} hasAdvice={hasAdvice} />
    </View>
  )
}

/** What has come makes its place flash, and an order that needs somebody rings. */
function useTelling(groups: readonly TaskGroup[]) {
  const store = useAppStore()
  const place = useRef<View>(null)
  const [follow] = useState(createTeller)
  const tell = useEffectEvent((due: readonly TaskGroup[]) => {
    flash(place.current!)
    const { settings } = store.getState().realmReducer.restaurantDetail ?? {}
    if (due.some(({ about }) => about === 'dockets')) CreateOrderSound(soundNameOf(settings ?? {}), false)
  })
  useEffect(() => follow(groups, (due) => tell(due)), [follow, groups])
  return place
}

/** Only a tap unfolds the list. The step that a popup asks for is finished first. */
function useUnfolding(count: number, hasContent: boolean) {
  const screen = useSyncExternalStore(navigation.onChange, () => navigation.stack().at(-1)?.serial)
  const isCovered = useIsModalOpen()
  const isLeftAlone = [useIsOpen('LockScreen'), useIsOpen('TimeoutScreen')].includes(true)
  const mayUnfold = !isCovered && !isLeftAlone && hasContent
  const [unfolded, setUnfolded] = useState<{ screen?: number; count: number } | null>(null)
  if (unfolded) {
    const isAnswered = unfolded.count > 0 && count === 0
    if (!mayUnfold || isAnswered || unfolded.screen !== screen) setUnfolded(null)
    else if (unfolded.count !== count) setUnfolded({ screen, count })
  }
  const isUnfolded = unfolded !== null
  const fold = () => setUnfolded(null)
  useBackPress(() => {
    fold()
    return true
  }, isUnfolded)
  useKeyPress((key) => key === 'Escape' && fold(), isUnfolded)
  return { mayUnfold, isUnfolded, unfold: () => setUnfolded({ screen, count }), fold }
}

/** Whoever folds the advice has read it: the lock screen needn't show it any more. */
function useAdviceRead(isShown: boolean): void {
  const { getState, dispatch } = useAppStore()
  const onFolded = useEffectEvent(() => {
    if (!getState().user.netStatus) dispatch({ type: ActionTypes.SET_SHOW_BIG_BANNER, payload: false })
  })
  useEffect(() => (isShown ? () => onFolded() : undefined), [isShown])
}

const styles = StyleSheet.create({
  over: { position: 'absolute', zIndex: 1, top: lineHeight, left: 0, right: 0, bottom: 0 },
  veil: { ...StyleSheet.absoluteFill, backgroundColor: Colors.modalBackground },
  // On a tablet as wide as the desk's side menu and orders together, and with a part of the veil left to tap.
  list: {
    maxHeight: '90%',
    ...(isTablet && { width: `clamp(min(100%, ${u(600)}px), 100vw - ${u(376)}px, 100%)` }),
  } as object,
  // A phone has no room for the clock beside it.
  cover: { height: '100%', backgroundColor: Colors.white },
})
