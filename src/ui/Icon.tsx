import {
  ArrowLeft,
  CircleAlert,
  CircleCheck,
  CircleX,
  ClipboardList,
  Eye,
  EyeClosed,
  Globe,
  Heart,
  Languages,
  LogOut,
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
  done: CircleCheck,
  emptyList: ClipboardList,
  globe: Globe,
  heart: Heart,
  hidden: EyeClosed,
  language: Languages,
  logout: LogOut,
  offline: WifiOff,
  shown: Eye,
  warning: TriangleAlert,
}

export type IconName = keyof typeof icons

interface IconProps {
  name: IconName
  size: number
  color?: string
  style?: StyleProp<ViewStyle>
}

/** Drawn on whole pixels and with lines that hardly thicken as it grows, so that it stays sharp. */
export function Icon({ name, size, color = Colors.textColor, style }: IconProps) {
  const Drawing = icons[name]
  const pixels = Math.round(size)
  const line = 1.25 + pixels / 32
  return (
    <View style={[{ width: pixels, height: pixels }, style]}>
      <Drawing width="100%" height="100%" color={color} strokeWidth={(line * 24) / pixels} aria-hidden />
    </View>
  )
}
