import { StyleSheet, View } from 'react-native'
import { Colors, u } from '../../common/theme'
import { Icon, MyAppText, Row } from '../../ui'
import type { Platform } from './platforms'

/** The platform's name on its colour, with a warning at the foot while there is one. */
export function PlatformBand({ platform, warning }: { platform: Platform; warning?: string | false }) {
  return (
    <View style={[styles.band, { backgroundColor: platform.color }]}>
      <MyAppText size={32} weight="bold" tone="white">
        {platform.wordmark}
      </MyAppText>
      {Boolean(warning) && (
        <Row gap={8} style={styles.warning}>
          <Icon name="offline" size={u(18)} color={Colors.white} />
          <MyAppText size={14} tone="white" style={styles.words}>
            {warning}
          </MyAppText>
        </Row>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  band: { height: u(128), alignItems: 'center', justifyContent: 'center' },
  warning: {
    position: 'absolute',
    bottom: 0,
    width: '100%',
    minHeight: u(32),
    justifyContent: 'center',
    paddingHorizontal: u(16),
    backgroundColor: `${Colors.ink}b3`,
  },
  words: { flexShrink: 1 },
})
