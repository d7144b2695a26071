/*
 * Draws the settings screen as a set of tabs with the chosen one's content below or beside them.
 * The table of tabs drives everything: the titles, the type of the keys and the component to show.
 * On a tablet the tabs stand in a column at the side, on a phone in a row at the top.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Colors, isTablet, Styles, u } from '../common/theme'
import { device } from '../platform/device'
import { Draft } from '../platform/Draft'
import { StaffScreen } from '../shared/StaffScreen'
import { closeScreen, type PropsOf } from '../store'
import { Header, MyAppText, Tabs, useString } from '../ui'
import { TestCashDrawer, TestPrinter } from './PrinterTests'
import { SyncSettings } from './SyncSettings'

/**
 * The order here is the order on the screen. Each key is also the name of the text for its title,
 * so a new tab needs a text under the same key.
 */
const tabs = [
  { key: 'syncSettings', icon: 'refresh', Content: SyncSettings },
  { key: 'testPrinter', icon: 'print', Content: TestPrinter },
  { key: 'testCashDrawer', icon: 'drawer', Content: TestCashDrawer },
] as const

/**
 * Taken from the table, which as const keeps literal, so a key without a tab doesn't compile.
 */
type TabKey = (typeof tabs)[number]['key']

/** What staff can do for the device itself: fetch the settings again, test a printer, test a drawer. */
export function SettingsScreen({ componentId }: PropsOf<'SettingsScreen'>) {
  const string = useString()
  const [chosen, choose] = useState<TabKey>('syncSettings')
  // The search can't come back empty, because chosen holds nothing but keys of the table.
  const { Content } = tabs.find(({ key }) => key === chosen)!
  const titles = tabs.map(({ key, icon }) => ({ key, icon, title: string(key) }))
  // Made once and placed in one of two spots: at the foot of the side column on a tablet, under
  // the scrolling content on a phone.
  const version = (
    <MyAppText size={14} tone="quiet" style={styles.version}>
      {string('appVersion', { appVersionVal: device.appVersion })}
    </MyAppText>
  )

  // The draft is keyed by the chosen tab, so React mounts it anew at each change of tab.
  return (
    <StaffScreen>
      <Header componentId={componentId} title={string('appSettings')} customBack={() => closeScreen(componentId)} />
      <View style={[Styles.grow, isTablet && styles.sideBySide]}>
        {isTablet ? (
          <View style={styles.side}>
            <Tabs<TabKey> column tabs={titles} chosen={chosen} onChoose={choose} />
            {version}
          </View>
        ) : (
          <Tabs<TabKey> even tabs={titles} chosen={chosen} onChoose={choose} />
        )}
        <ScrollView style={Styles.grow} contentContainerStyle={styles.content}>
          <Draft key={chosen}>
            <Content />
          </Draft>
        </ScrollView>
        {!isTablet && version}
      </View>
    </StaffScreen>
  )
}

const styles = StyleSheet.create({
  sideBySide: { flexDirection: 'row' },
  side: { width: u(320), justifyContent: 'space-between', borderRightWidth: 1, borderRightColor: Colors.line },
  version: { paddingHorizontal: u(isTablet ? 32 : 16), paddingVertical: u(16) },
  content: { maxWidth: u(736), paddingHorizontal: u(isTablet ? 48 : 16), paddingVertical: u(isTablet ? 40 : 24) },
})
