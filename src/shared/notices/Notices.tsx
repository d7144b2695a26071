import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { topLine } from '../../common/screen'
import { Colors, isTablet, u } from '../../common/theme'
import { flash } from '../../platform/flash'
import { useAppSelector, useAppStore, useIsOpen } from '../../store'
import { NoInternetBannerUI, Touchable } from '../../ui'
import { CreateOrderSound, soundNameOf } from '../orderSound'
import { NoticeList } from './NoticeList'
import { TaskLine } from './TaskLine'
import { useTasks, type TaskGroup } from './tasks'
import { createTeller } from './teller'
import { useUnfolding } from './useUnfolding'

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
  const isLocked = useIsOpen('LockScreen')
  const { isUnfolded, fold, onPress } = useUnfolding(count, !isOnline)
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

const styles = StyleSheet.create({
  over: { position: 'absolute', zIndex: 1, top: topLine, left: 0, right: 0, bottom: 0 },
  veil: { ...StyleSheet.absoluteFill, backgroundColor: Colors.modalBackground },
  // On a tablet as wide as the desk's side menu and orders together, and with a part of the veil left to tap.
  list: {
    maxHeight: '90%',
    ...(isTablet && { width: `clamp(min(100%, ${u(600)}px), 100vw - ${u(376)}px, 100%)` }),
  } as object,
  // A phone has no room for the clock beside it.
  cover: { height: '100%', backgroundColor: Colors.white },
})
