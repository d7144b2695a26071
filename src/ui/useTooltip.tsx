import { useState, type ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, u } from '../common/theme'
import { MyAppText } from './MyAppText'
import { useDelay } from './useDelay'

const shownFor = 5000

/** A remark that lies over a row for a few seconds after a press. `tooltip` stands last among the row's children. */
export function useTooltip(): [tooltip: ReactNode, show: (text: string) => void] {
  const [text, setText] = useState<string | null>(null)
  useDelay(text === null ? null : shownFor, () => setText(null))

  const tooltip = text !== null && (
    <View style={styles.place}>
      <MyAppText role="alert" size={14} tone="white" style={styles.bubble}>
        {text}
      </MyAppText>
    </View>
  )
  return [tooltip, setText]
}

const styles = StyleSheet.create({
  place: { ...StyleSheet.absoluteFill, alignItems: 'flex-end', justifyContent: 'center', pointerEvents: 'none' },
  bubble: { paddingHorizontal: u(12), paddingVertical: u(4), borderRadius: u(8), backgroundColor: Colors.ink },
})
