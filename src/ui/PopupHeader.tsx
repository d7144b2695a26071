/*
 * Draws the title bar of a popup and ties its one close handler to both the close button and the
 * back press hook. The title takes its id from the context that `PopupContainer` fills, which is
 * how the dialog gets its name. The bar keeps no state of its own, so closing is left to the
 * caller's `onPress`.
 */
import { useContext, type ReactNode } from 'react'
import { StyleSheet, View, type StyleProp, type TextStyle, type ViewStyle } from 'react-native'
import { Colors, font, isTablet, touch, u } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { BillCounterSubHeading } from './BillCounterSubHeading'
import { CloseButton } from './CloseCross'
import { gutter } from './layout'
import { MyAppText } from './MyAppText'
import { PopupTitleId } from './PopupContainer'

interface PopupHeaderProps {
  title?: string
  /** Closes the popup: the close button, Escape and the device's back key. */
  onPress?(): void
  subHeading?: string
  subHeadingStyle?: StyleProp<TextStyle>
  /** Names the billing counter, its name between "$" signs. */
  billCounterSubHeading?: string
  /** With the border the title has every word capitalised. */
  showBorderBottom?: boolean
  /**
   * The flag decides, not the text: `secondTitle` alone shows nothing, and the flag without a text
   * still widens the end of the bar to half.
   */
  showSecondTitle?: boolean
  secondTitle?: string
  style?: StyleProp<ViewStyle>
  /** Stands before the title. */
  lead?: ReactNode
  /** Stands before the close button. */
  children?: ReactNode
}

export function PopupHeader({
  title,
  onPress,
  subHeading,
  subHeadingStyle,
  billCounterSubHeading,
  showBorderBottom = true,
  showSecondTitle = false,
  secondTitle,
  style,
  lead,
  children,
}: PopupHeaderProps) {
  // `PopupContainer` gives the same id to its `Modal` as `labelledBy`, so the title below must
  // carry it. `PopupHeading` uses this id too; a popup should therefore hold one or the other.
  // Outside a container it is undefined.
  const titleId = useContext(PopupTitleId)
  // React needs hooks called on every draw, so the condition goes in as an argument and not around
  // the call.
  useBackPress(() => {
    onPress?.()
    return true
  }, Boolean(onPress))

  return (
    <View style={[styles.bar, showBorderBottom && styles.border, style]}>
      {lead}
      <View style={styles.titles}>
        <MyAppText id={titleId} style={[styles.title, font.bold, showBorderBottom && styles.capitalised]}>
          {title}
        </MyAppText>
        {subHeading && <MyAppText style={[styles.subHeading, subHeadingStyle]}>{subHeading}</MyAppText>}
        {billCounterSubHeading && (
          <BillCounterSubHeading subHeading={billCounterSubHeading} textStyles={[styles.subHeading, subHeadingStyle]} />
        )}
      </View>
      <View style={[styles.end, showSecondTitle && styles.secondHalf]}>
        {showSecondTitle && <MyAppText style={[styles.title, styles.secondTitle, font.bold]}>{secondTitle}</MyAppText>}
        {children}
        <CloseButton onPress={onPress} />
      </View>
    </View>
  )
}

/**
 * On a phone `secondTitle` replaces the 20 of `title` with 16, which works because it comes later
 * in the style array. On a tablet nothing is spread and both titles share one size.
 */
const styles = StyleSheet.create({
  bar: {
    minHeight: touch(60),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(12),
    paddingLeft: gutter,
    paddingRight: u(8),
    backgroundColor: Colors.white,
  },
  border: { borderBottomWidth: 1, borderBottomColor: Colors.line },
  titles: { flex: 1, paddingVertical: u(10) },
  title: { fontSize: u(isTablet ? 24 : 20), color: Colors.ink },
  capitalised: { textTransform: 'capitalize' },
  subHeading: { fontSize: u(14), lineHeight: u(20), color: Colors.darkGray },
  end: { flexDirection: 'row', alignItems: 'center', gap: u(12) },
  secondHalf: { width: '50%', justifyContent: 'space-between' },
  secondTitle: { flexShrink: 1, ...(!isTablet && { fontSize: u(16), color: Colors.darkGray }) },
})
