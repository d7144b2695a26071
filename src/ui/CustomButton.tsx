import type { StyleProp, ViewStyle } from 'react-native'
import { leastTouch } from '../common/screen'
import { h, v } from '../common/theme'
import { Button, type ButtonProps } from './Button'
import { useString } from './useString'

interface CustomButtonProps extends Omit<ButtonProps, 'title' | 'kind' | 'busy' | 'style'> {
  width?: number
  height?: number
  title?: string
  /** "secondary" moves an order on, "grey" is the choice not taken, "danger" takes something away. */
  type?: keyof typeof kinds
  outline?: boolean
  /** With "danger": a plain red text in place of a button. */
  link?: boolean
  isLoading?: boolean
  otherStyles?: StyleProp<ViewStyle>
}

/** A button of a fixed size in design units. */
export function CustomButton(props: CustomButtonProps) {
  const { width = 420, height = 45, title, type = 'primary', outline, link, isLoading, otherStyles, ...button } = props
  const string = useString()
  const isLink = link && type === 'danger'
  return (
    <Button
      {...button}
      title={title ?? string('login')}
      kind={isLink ? 'dangerLink' : kinds[type][outline ? 'outlined' : 'filled']}
      color={outline || isLink ? undefined : button.color}
      busy={isLoading}
      style={[!isLink && { width: h(width), minHeight: Math.max(leastTouch, v(height)) }, otherStyles]}
    />
  )
}

const kinds = {
  primary: { filled: 'primary', outlined: 'outline' },
  secondary: { filled: 'go', outlined: 'outline' },
  grey: { filled: 'plain', outlined: 'plain' },
  danger: { filled: 'danger', outlined: 'dangerOutline' },
} as const
