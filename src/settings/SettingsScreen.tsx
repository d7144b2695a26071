import { useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { StaffScreen } from '../access/StaffScreen'
import { Colors, isTablet, Styles, touch, u } from '../common/theme'
import { device } from '../platform/device'
import { closeScreen, type PropsOf } from '../store'
import { Header, Icon, MyAppText, Tabs, Touchable, useString } from '../ui'
import { TestCashDrawer, TestPrinter } from './PrinterTests'
import { SyncSettings } from './SyncSettings'

const tabs = [
  { key: 'syncSettings', icon: 'refresh', Content: SyncSettings },
  { key: 'testPrinter', icon: 'print', Content: TestPrinter },
  { key: 'testCashDrawer', icon: 'drawer', Content: TestCashDrawer },
] as const

type TabKey = (typeof tabs)[number]['key']

/** What staff can do for the device itself: fetch the settings again, test a printer, test a drawer. */
export function SettingsScreen({ componentId }: PropsOf<'SettingsScreen'>) {
  const string = useString()
  const [chosen, choose] = useState<TabKey>('syncSettings')
  const { Content } = tabs.find(({ key }) => key === chosen)!
  const titles = tabs.map(({ key }) => ({ key, title: string(key) }))
  const version = (
    <MyAppText size={14} tone="quiet" style={styles.version}>
      {string('appVersion', { appVersionVal: device.appVersion })}
    </MyAppText>
  )

  return (
    <StaffScreen>
      <Header componentId={componentId} title={string('appSettings')} customBack={() => closeScreen(componentId)} />
      <View style={[Styles.grow, isTablet && styles.sideBySide]}>
        {isTablet ? (
          <View style={styles.side}>
            <TabList chosen={chosen} onChoose={choose} />
            {version}
          </View>
        ) : (
          <Tabs<TabKey> even tabs={titles} chosen={chosen} onChoose={choose} />
        )}
        <ScrollView style={Styles.grow} contentContainerStyle={styles.content}>
          <Content />
        </ScrollView>
        {!isTablet && version}
      </View>
    </StaffScreen>
  )
}

function TabList({ chosen, onChoose }: { chosen: TabKey; onChoose(key: TabKey): void }) {
  const string = useString()
  return (
    <View role="tablist" style={styles.list}>
      {tabs.map(({ key, icon }) => {
        const isChosen = key === chosen
        return (
          <Touchable
            key={key}
            role="tab"
            aria-selected={isChosen}
            onPress={() => onChoose(key)}
            style={[styles.tab, isChosen && styles.chosenTab]}
          >
            <Icon name={icon} size={u(24)} color={isChosen ? Colors.blueInk : undefined} />
            <MyAppText size={18} weight={isChosen ? 'bold' : 'regular'} tone={isChosen ? 'blue' : 'ink'}>
              {string(key)}
            </MyAppText>
          </Touchable>
        )
      })}
    </View>
  )
}

const styles = StyleSheet.create({
  sideBySide: { flexDirection: 'row' },
  side: { width: u(320), justifyContent: 'space-between', borderRightWidth: 1, borderRightColor: Colors.line },
  list: { gap: u(4), padding: u(16) },
  tab: {
    minHeight: touch(64),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(16),
    paddingHorizontal: u(16),
    borderRadius: u(8),
  },
  chosenTab: { backgroundColor: Colors.blueTint },
  version: { paddingHorizontal: u(isTablet ? 32 : 16), paddingVertical: u(16) },
  content: { maxWidth: u(736), paddingHorizontal: u(isTablet ? 48 : 16), paddingVertical: u(isTablet ? 40 : 24) },
})
