import type { ComponentProps, ReactNode } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, isTablet, Shadows, u } from '../common/theme'
import { Disc, tints, type Tint } from './Badge'
import { CloseCross } from './CloseCross'
import { Icon, type IconName } from './Icon'
import { gutter } from './layout'
import { Loader } from './Loader'
import { MyAppText, toneColors } from './MyAppText'
import { PopupContainer } from './PopupContainer'
import { PopupHeader } from './PopupHeader'
import { PopupHeading } from './PopupHeading'

interface PopupProps {
  /** Without one the popup has no title bar, and its cross lies over its corner. */
  title?: string
  header?: Omit<ComponentProps<typeof PopupHeader>, 'title' | 'onPress'>
  /** The cross, Escape and the device's back key; without it the popup has to be answered. */
  onClose?(): void
  /** For a cross that lies on a coloured band. */
  crossColor?: string
  /** On a tablet: 508 for a question, 778 for a form or a grid. */
  width?: number
  /** For a popup whose content changes under the finger, such as one with tabs. */
  height?: number
  /** A sheet at the right edge of a tablet, from top to bottom. */
  side?: boolean
  /** Stays under the title while the content scrolls. */
  top?: ReactNode
  /** False for content that scrolls by itself. */
  scrolls?: boolean
  /** One row that is always in sight; the main button comes last. */
  footer?: ReactNode
  /** A spinner covers the popup and takes its touches. */
  loading?: boolean
  children?: ReactNode
}

/** Open for as long as it is drawn: a card in the middle of a tablet, a sheet from below on a phone. */
export function Popup(props: PopupProps) {
  const { title, header, onClose, crossColor, width = 508, height, side, top, scrolls = true, footer, children } = props
  const isSide = side && isTablet
  return (
    <PopupContainer isOpen position={isSide ? 'flex-end' : 'center'} onRequestClose={onClose}>
      <View
        style={[
          styles.card,
          isTablet ? { width: u(width) } : styles.sheet,
          height !== undefined && { height: u(height) },
          isSide && styles.side,
        ]}
      >
        {title !== undefined && <PopupHeader {...header} title={title} onPress={onClose} />}
        {title === undefined && onClose && <CloseCross color={crossColor} onPress={onClose} />}
        {top}
        {scrolls ? (
          <ScrollView style={styles.content}>{children}</ScrollView>
        ) : (
          <View style={styles.content}>{children}</View>
        )}
        {Boolean(footer) && <View style={styles.footer}>{footer}</View>}
        <Loader showLoader={props.loading} />
      </View>
    </PopupContainer>
  )
}

interface QuestionProps extends Pick<PopupProps, 'onClose' | 'width' | 'loading' | 'footer' | 'children'> {
  icon: IconName
  tone?: Tint
  /** The picture lies on a band across the popup, for what must not be overlooked; otherwise on a disc. */
  band?: boolean
  heading: string
  headingSize?: 24 | 28
  text?: string
}

/** A popup that asks or tells one thing: a picture, a heading, a line of text, and the answers in its foot. */
export function Question(props: QuestionProps) {
  const { icon, tone = 'blue', band, heading, headingSize = 24, text, children, ...popup } = props
  return (
    <Popup {...popup}>
      <View style={[styles.picture, band && [styles.band, { backgroundColor: tints[tone] }]]}>
        {band ? <Icon name={icon} size={u(64)} color={toneColors[tone]} /> : <Disc icon={icon} tone={tone} />}
      </View>
      <View style={styles.words}>
        <PopupHeading size={headingSize}>{heading}</PopupHeading>
        {text ? <Explanation text={text} /> : null}
        {children}
      </View>
    </Popup>
  )
}

/** What stands under a popup's heading. A line break in mid-sentence was made for another width, and is left out. */
export function Explanation({ text }: { text: string }) {
  return (
    <MyAppText center size={16} tone="quiet">
      {text.replace(/([.!?]?) *\n */g, (lineBreak, end) => (end ? lineBreak : ' '))}
    </MyAppText>
  )
}

const styles = StyleSheet.create({
  card: {
    maxHeight: '96%',
    overflow: 'hidden',
    borderRadius: u(12),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  sheet: { width: '100%', marginTop: 'auto', borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
  side: { height: '100%', maxHeight: '100%', borderRadius: 0 },
  content: { flexGrow: 1, flexShrink: 1, minHeight: 0 },
  footer: {
    flexDirection: 'row',
    justifyContent: 'flex-end',
    gap: u(12),
    paddingHorizontal: gutter,
    paddingVertical: u(16),
    borderTopWidth: 1,
    borderTopColor: Colors.line,
  },
  picture: { alignItems: 'center', justifyContent: 'center', paddingTop: u(32) },
  band: { height: u(128), paddingTop: 0 },
  words: { gap: u(8), paddingHorizontal: gutter, paddingTop: u(20), paddingBottom: u(24) },
})
