import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { Colors } from '../common/theme'

interface LoaderProps {
  showLoader?: boolean
  bgColor?: string
  spinnerColor?: string
}

/** Covers its parent while a screen waits, and takes the touches meant for what lies beneath. */
export function Loader({
  showLoader,
  bgColor = Colors.backgroundLoaderColor,
  spinnerColor = Colors.primaryBlue,
}: LoaderProps) {
  if (!showLoader) return null
  return (
    <View style={[styles.layer, { backgroundColor: bgColor }]}>
      <ActivityIndicator size="large" color={spinnerColor} />
    </View>
  )
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 100, alignItems: 'center', justifyContent: 'center' },
})
