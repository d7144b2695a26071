import {
  ArrowLeft,
  CircleAlert,
  CircleX,
  ClipboardList,
  Trash2,
  TriangleAlert,
  WifiOff,
  X,
} from 'lucide-react'
import { View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors } from '../common/theme'

/** Every picture of the app by its meaning. A new one is a line here. */
const icons = {
  alert: CircleAlert,
  back: ArrowLeft,
  cancel: CircleX,
  clear: X,
  close: X,
  delete: Trash2,
  emptyList: ClipboardList,
  offline: WifiOff,
  warning: TriangleAlert,
}

export type IconName = keyof typeof icons

interface IconProps {
  name: IconName
  size: number
  color?: string
  style?: StyleProp<ViewStyle>
}

/** Drawn on whole pixels, so that its lines stay sharp. */
export function Icon({ name, size, color = Colors.textColor, style }: IconProps) {
  const Drawing = icons[name]
  const box = { width: Math.round(size), height: Math.round(size) }
  return (
    <View style={[box, style]}>
      <Drawing width="100%" height="100%" color={color} aria-hidden />
    </View>
  )
}
