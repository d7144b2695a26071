import { useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, isTablet, Shadows, u } from '../common/theme'
import { answersOnceRead } from '../platform/onceRead'
import { useIsKeyboardOpen } from '../platform/useIsKeyboardOpen'
import { Button, type ButtonProps } from './Button'
import { Row, Ruled } from './layout'
import { MyAppText } from './MyAppText'

/** Something that staff must know of until they have dealt with it. */
export interface BoardLine {
  id: string
  title: string
  text: string
  /** What deals with this one alone; none where nobody is on duty. */
  answers?: readonly Answer[]
}

interface Answer {
  title: string
  onPress(): void
}

interface Props {
  lines: readonly BoardLine[]
  /** What deals with all of them. */
  answerAll?: Answer
  style?: StyleProp<ViewStyle>
}

/** Tells staff of all that waits for them in one list. */
export function NoticeBoard({ lines, answerAll, style }: Props) {
  if (lines.length === 0) return null
  return (
    <View role="alert" style={[styles.board, style]}>
      <ScrollView style={styles.list}>
        <Ruled role="list">
          {lines.map((line) => (
            <Line key={line.id} {...line} />
          ))}
        </Ruled>
      </ScrollView>
      {answerAll && <OnceRead key={lines.map(({ id }) => id).join()} {...answerAll} />}
    </View>
  )
}

function Line({ title, text, answers = [] }: BoardLine) {
  return (
    <View role="listitem" style={styles.line}>
      <View style={styles.texts}>
        <MyAppText size={16} weight="bold" tone="red">
          {title}
        </MyAppText>
        <MyAppText size={14}>{text}</MyAppText>
      </View>
      <Row gap={8}>
        {answers.map((answer) => (
          <OnceRead key={answer.title} {...answer} kind="link" style={answers.length === 1 && styles.link} />
        ))}
      </Row>
    </View>
  )
}

function OnceRead({ onPress, ...look }: Answer & Pick<ButtonProps, 'kind' | 'style'>) {
  const [onceRead] = useState(answersOnceRead)
  return <Button {...look} onPress={onceRead(onPress)} />
}

/**
 * Where boards lie over a screen that staff work on, one over another. It leaves free what they steer by: the title
 * bar, the sum and the buttons at the foot, a tablet's side menu and right panel.
 */
export function BoardsOverScreen({ children }: { children: ReactNode }) {
  // What is typed into then stands there.
  const isKeyboardOpen = useIsKeyboardOpen()
  return !isKeyboardOpen && <View style={styles.overScreen}>{children}</View>
}

const styles = StyleSheet.create({
  board: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'flex-end',
    justifyContent: 'flex-end',
    gap: u(8),
    padding: u(12),
    borderWidth: 2,
    borderColor: Colors.red,
    borderRadius: u(8),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  list: { flexGrow: 1, flexShrink: 1, flexBasis: u(340), maxHeight: '30vh' } as object,
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: u(8),
    paddingVertical: u(4),
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: u(160) },
  // So that a long one leaves room for the text.
  link: { maxWidth: u(isTablet ? 160 : 112) },
  overScreen: {
    position: 'absolute',
    zIndex: 100,
    bottom: isTablet ? 176 : 148,
    gap: u(8),
    pointerEvents: 'box-none',
    ...(isTablet ? { left: 96, width: 'clamp(300px, 100vw - 472px, 736px)' } : { left: 12, right: 12 }),
  } as object,
})
