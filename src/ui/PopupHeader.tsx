import { useContext, useState } from 'react'
import { StyleSheet, View, type StyleProp, type TextStyle, type ViewStyle } from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { BillCounterSubHeading } from './BillCounterSubHeading'
import { useFont } from './font'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'
import { PopupTitleId } from './PopupContainer'
import { Touchable } from './Touchable'
import { useString } from './useString'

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
  showSecondTitle?: boolean
  secondTitle?: string
  style?: StyleProp<ViewStyle>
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
}: PopupHeaderProps) {
  const string = useString()
  const bold = useFont('Bold')
  const [isPressed, setIsPressed] = useState(false)
  const titleId = useContext(PopupTitleId)
  useBackPress(() => {
    onPress?.()
    return true
  }, Boolean(onPress))

  return (
    <View style={[styles.bar, showBorderBottom && styles.border, style]}>
      <View style={styles.titles}>
        <MyAppText id={titleId} style={[styles.title, bold, showBorderBottom && styles.capitalised]}>
          {title}
        </MyAppText>
        {subHeading && <MyAppText style={[styles.subHeading, subHeadingStyle]}>{subHeading}</MyAppText>}
        {billCounterSubHeading && (
          <BillCounterSubHeading subHeading={billCounterSubHeading} textStyles={[styles.subHeading, subHeadingStyle]} />
        )}
      </View>
      <View style={showSecondTitle && styles.secondHalf}>
        {showSecondTitle && <MyAppText style={[styles.title, styles.secondTitle, bold]}>{secondTitle}</MyAppText>}
        <Touchable
          aria-label={string('close')}
          activeOpacity={1}
          onPress={onPress}
          onPressIn={() => setIsPressed(true)}
          onPressOut={() => setIsPressed(false)}
          style={[styles.close, isPressed && styles.closePressed]}
        >
          <Icon name="close" size={h(24)} />
        </Touchable>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    minHeight: v(60),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: h(16),
    backgroundColor: Colors.white,
  },
  border: { borderBottomWidth: h(1), borderBottomColor: Colors.textInputBorderColor },
  titles: { flexShrink: 1, paddingVertical: v(6) },
  title: { fontSize: m(24) },
  capitalised: { textTransform: 'capitalize' },
  subHeading: { fontSize: m(14) },
  secondHalf: { width: '50%', flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  secondTitle: { flexShrink: 1 },
  close: {
    width: h(46),
    height: h(46),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: h(23),
    backgroundColor: Colors.lightGrayColor,
  },
  closePressed: { borderRadius: 0, backgroundColor: Colors.textInputPlaceholderColor },
})
