/*
 * Lays a picture over a coloured ground and scrolls its children above it, and lends out the white
 * panel style that they put on themselves.
 */
import type { ReactNode } from 'react'
import { Image, ScrollView, StyleSheet, View } from 'react-native'
import { Colors, u } from '../../common/theme'
import laidTable from './pictures/laidTable.svg'

/** A laid table with white panels in its middle. */
export function Backdrop({ color, children }: { color: string; children: ReactNode }) {
  return (
    <View style={[styles.cloth, { backgroundColor: color }]}>
      <Image source={{ uri: laidTable }} style={StyleSheet.absoluteFill} />
      <ScrollView contentContainerStyle={styles.middle}>{children}</ScrollView>
    </View>
  )
}

/**
 * middle grows instead of having a fixed height: short content is centred, and longer content
 * scrolls.
 */
const styles = StyleSheet.create({
  cloth: { flex: 1, minHeight: 0 },
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: u(16), padding: u(16) },
  panel: {
    width: '100%',
    maxWidth: u(640),
    borderRadius: u(12),
    backgroundColor: Colors.white,
    boxShadow: `0 8px 24px ${Colors.ink}14`,
  },
})

export const { panel } = styles
