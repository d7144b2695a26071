import {
  ArrowLeft,
  ArrowRight,
  Ban,
  Banknote,
  BellRing,
  Check,
  ChevronDown,
  ChevronLeft,
  ChevronRight,
  ChevronUp,
  CircleAlert,
  CircleCheck,
  CircleX,
  ClipboardList,
  Clock,
  Eye,
  EyeClosed,
  Globe,
  Heart,
  Info,
  Languages,
  Lock,
  LogOut,
  Mail,
  Menu,
  Minus,
  Phone,
  Plus,
  Printer,
  QrCode,
  RefreshCw,
  Search,
  SquarePen,
  Trash2,
  TriangleAlert,
  Wallet,
  WifiOff,
  X,
  type LucideIcon,
} from 'lucide-react'
import { memo } from 'react'
import { View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors } from '../common/theme'

/** The pictures that have one meaning all over the app. */
const icons = {
  add: Plus,
  alert: CircleAlert,
  back: ArrowLeft,
  bell: BellRing,
  cancel: CircleX,
  cash: Banknote,
  check: Check,
  clear: X,
  close: X,
  delete: Trash2,
  done: CircleCheck,
  down: ChevronDown,
  drawer: Wallet,
  edit: SquarePen,
  emptyList: ClipboardList,
  forward: ArrowRight,
  globe: Globe,
  heart: Heart,
  hidden: EyeClosed,
  info: Info,
  language: Languages,
  left: ChevronLeft,
  lock: Lock,
  logout: LogOut,
  mail: Mail,
  menu: Menu,
  minus: Minus,
  offline: WifiOff,
  phone: Phone,
  print: Printer,
  qr: QrCode,
  refresh: RefreshCw,
  right: ChevronRight,
  search: Search,
  shown: Eye,
  time: Clock,
  up: ChevronUp,
  void: Ban,
  warning: TriangleAlert,
}

/** A meaning from the table, or any picture of the icon set, imported by its name. */
export type IconName = keyof typeof icons | LucideIcon

interface IconProps {
  name: IconName
  size: number
  color?: string
  style?: StyleProp<ViewStyle>
}

/** Drawn on whole pixels and with lines that hardly thicken as it grows, so that it stays sharp. */
export const Icon = memo(function Icon({ name, size, color = Colors.textColor, style }: IconProps) {
  const Drawing = typeof name === 'string' ? icons[name] : name
  const pixels = Math.round(size)
  const strokeWidth = ((1.25 + pixels / 32) * 24) / pixels
  const drawing = <Drawing {...asView} size={pixels} color={color} strokeWidth={strokeWidth} aria-hidden />
  return style ? <View style={[{ width: pixels, height: pixels }, style]}>{drawing}</View> : drawing
})

/** It keeps its size and its place among its neighbours as a view does, without one around it. */
const asView = { className: 'view' }
