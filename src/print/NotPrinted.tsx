import { useState, type ReactNode } from 'react'
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, isTablet, Shadows, u } from '../common/theme'
import { answersOnceRead } from '../platform/onceRead'
import { useIsKeyboardOpen } from '../platform/useIsKeyboardOpen'
import { Button, MyAppText, Row, useString } from '../ui'
import { useNotices, type Notice } from './notices'

/**
 * Tells staff on duty of the dockets that are not on paper, one at a time, until they have dealt with each. It lies
 * over the screen that it stands in and under the popups of that screen.
 */
export function NotPrinted() {
  const notices = useNotices()
  // What is typed into then stands where the notice would lie.
  const isKeyboardOpen = useIsKeyboardOpen()
  if (notices.length === 0 || isKeyboardOpen) return null
  const [notice] = notices
  return (
    <NoticeCard notices={notices} style={styles.overScreen}>
      <Answers key={notice.title} {...notice} />
    </NoticeCard>
  )
}

/** The same where nobody is on duty: it can be read, and nobody can strike a docket off. */
export function NotPrintedMessage({ style }: { style: StyleProp<ViewStyle> }) {
  const notices = useNotices()
  return notices.length > 0 && <NoticeCard notices={notices} style={style} />
}

interface NoticeCardProps {
  notices: readonly Notice[]
  style: StyleProp<ViewStyle>
  children?: ReactNode
}

function NoticeCard({ notices, style, children }: NoticeCardProps) {
  const [{ title, cause }] = notices
  return (
    <View role="alert" style={[styles.card, style]}>
      <Row gap={8} style={styles.texts}>
        <View style={styles.text}>
          <MyAppText size={16} weight="bold" tone="red">
            {title}
          </MyAppText>
          <MyAppText size={14}>{cause}</MyAppText>
        </View>
        {notices.length > 1 && <MyAppText size={16} weight="bold" tone="red">{`+${notices.length - 1}`}</MyAppText>}
      </Row>
      {children}
    </View>
  )
}

function Answers({ strikeOff, printAgain }: Notice) {
  const string = useString()
  const [onceRead] = useState(answersOnceRead)
  return (
    <Row gap={8}>
      <Button kind="link" title={string('printNotNeeded')} onPress={onceRead(strikeOff)} />
      <Button title={string('printAgain')} onPress={onceRead(printAgain)} />
    </Row>
  )
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: u(8),
    padding: u(12),
    borderWidth: 2,
    borderColor: Colors.red,
    borderRadius: u(8),
    backgroundColor: Colors.white,
  },
  // It leaves free what staff steer by: the title bar, the sum and the buttons at the foot, a tablet's side menu and
  // right panel.
  overScreen: {
    position: 'absolute',
    zIndex: 100,
    bottom: isTablet ? 176 : 148,
    boxShadow: Shadows.over,
    ...(isTablet ? ({ left: 96, width: 'clamp(300px, 100vw - 472px, 736px)' } as object) : { left: 12, right: 12 }),
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: u(260) },
  text: { flex: 1 },
})
