/*
 * Draws a picture on a round disc, a bold title and, when given, a subtitle, all centred in the
 * space that the parent leaves.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, font, h, m, v } from '../common/theme'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'

/** What a list shows while it has nothing to show. */
export function NoItemsFound({ title, subTitle }: { title?: string; subTitle?: string }) {
  // Without a title its text element is still drawn, only empty; a missing subtitle leaves out the
  // whole element.
  return (
    <View style={styles.space}>
      <View style={styles.picture}>
        <View style={styles.disc}>
          <Icon name="emptyList" size={h(64)} color={Colors.darkGray} />
        </View>
      </View>
      <MyAppText style={[styles.title, font.bold]}>{title}</MyAppText>
      {subTitle && <MyAppText style={styles.subTitle}>{subTitle}</MyAppText>}
    </View>
  )
}

/**
 * The disc stays a circle because width, height and radius all go through `h`, and 64 is half of
 * 128.
 */
const styles = StyleSheet.create({
  space: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  picture: { width: h(144), height: v(192), alignItems: 'center', justifyContent: 'center' },
  disc: {
    width: h(128),
    height: h(128),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: h(64),
    backgroundColor: Colors.lightGrayColor,
  },
  title: { fontSize: m(16), textAlign: 'center' },
  subTitle: {
    width: '35%',
    minWidth: h(280),
    marginTop: v(8),
    fontSize: m(16),
    textAlign: 'center',
    color: Colors.darkGray,
  },
})
