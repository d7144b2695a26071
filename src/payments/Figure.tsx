import { u } from '../common/theme'
import { MyAppText, type Tone } from '../ui'

interface FigureProps {
  size: 32 | 48 | 64
  /** The width that there is for it. */
  room: number
  tone?: Tone
  children: string
}

/** Of the font's size, over digits and separators. */
const widthOfSign = 0.58

/** An amount that is read at arm's length. One in millions of rupiah shrinks until it fits its line. */
export function Figure({ size, room, tone = 'ink', children }: FigureProps) {
  const fontSize = u(Math.min(size, room / (children.length * widthOfSign)))
  return (
    <MyAppText money size={size} weight="bold" tone={tone} style={{ fontSize, letterSpacing: -0.02 * fontSize }}>
      {children}
    </MyAppText>
  )
}
