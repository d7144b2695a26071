/*
 * Draws a menu button and, beside it, the heading of the section that is open. The button clears
 * the same collapsed flag that SideMenu reads, which is how the panel opens.
 */
import { StyleSheet } from 'react-native'
import { Colors, touch, u } from '../../common/theme'
import { SideMenuAssets, sideMenuDict } from '../../shared/sideMenuEntries'
import { useActions, useAppSelector } from '../../store'
import { MyAppText, Row, ToolButton, useString } from '../../ui'

/** On a phone the desk's header opens the side menu; where the desk isn't shown, this bar does. */
export function SectionBar() {
  const string = useString()
  const { setCollapsed } = useActions()
  // A current screen that has no menu entry gives undefined, and the bar then shows the button
  // without a heading.
  const entry = useAppSelector(({ sideMenu }) => SideMenuAssets.find(({ title }) => title === sideMenu.currentScreen))
  return (
    <Row gap={4} style={styles.bar}>
      <ToolButton icon="menu" label={string('openMenu')} onPress={() => setCollapsed(false)} />
      {entry && (
        <MyAppText role="heading" size={18} weight="bold" tone="ink">
          {string(sideMenuDict[entry.title])}
        </MyAppText>
      )}
    </Row>
  )
}

const styles = StyleSheet.create({
  bar: { height: touch(56), paddingHorizontal: u(4), borderBottomWidth: 1, borderBottomColor: Colors.line },
})
