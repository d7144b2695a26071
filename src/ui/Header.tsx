import { StyleSheet, View } from 'react-native'
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { isTablet, leastTouch } from '../common/screen'
import { Colors, font, h, m, v } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { closeScreen } from '../store'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

interface HeaderProps {
  /** The screen that shows the header. */
  componentId: string
  /** Names the way back in the analytics event. */
  eventName?: string
  /** In place of leaving the screen. */
  customBack?(): void
  title?: string
}

/** The top bar of a pushed screen. The device's back key does what its back control does. */
export function Header({ componentId, eventName, customBack, title }: HeaderProps) {
  const string = useString()

  const goBack = () => {
    if (customBack) return customBack()
    closeScreen(componentId)
    jitsuEvent(JITSU_EVENTS.BACK, { eventName })
  }
  useBackPress(() => {
    goBack()
    return true
  })

  return (
    <View style={styles.bar}>
      <Touchable onPress={goBack} style={[styles.side, styles.back]}>
        <Icon name="back" size={m(measures.titleSize)} color={Colors.black} />
        <MyAppText style={[styles.backText, font.medium]}>{string('back')}</MyAppText>
      </Touchable>
      <MyAppText role="heading" numberOfLines={1} style={[styles.title, font.medium]}>
        {title}
      </MyAppText>
      <View style={styles.side} />
    </View>
  )
}

/** The title stays in the middle of the screen. On a phone the back control needs more of the width beside it. */
const tablet = { side: '20%', middle: '60%', backSize: 20, titleSize: 24 } as const
const phone = { side: '25%', middle: '50%', backSize: 16, titleSize: 20 } as const
const measures = isTablet ? tablet : phone

const rowHeight = Math.max(leastTouch, v(52))

const styles = StyleSheet.create({
  bar: {
    height: rowHeight + v(15),
    flexDirection: 'row',
    alignItems: 'flex-end',
    borderBottomWidth: v(1),
    borderBottomColor: Colors.borderColor,
  },
  side: { width: measures.side },
  back: { height: rowHeight, flexDirection: 'row', alignItems: 'center', paddingLeft: h(16) },
  backText: { marginLeft: h(6), fontSize: m(measures.backSize), color: Colors.black },
  title: {
    width: measures.middle,
    lineHeight: rowHeight,
    fontSize: m(measures.titleSize),
    textAlign: 'center',
    color: Colors.black,
  },
})
