/*
 * Draws the terminal in a fixed space of 120 by 152 units, with the caller's lines centred on its
 * display and a keypad worked out once on loading.
 */
import { Colors } from '../../common/theme'

interface TerminalPictureProps {
  /** What its display reads. */
  lines: readonly string[]
  /**
   * The width follows from the viewBox, so 152 gives 120.
   */
  height: number
}

const greyKey = '#5B6778'
/**
 * Three columns, with the coloured keys as the bottom row: position 7, the amber one, lands at x
 * 24 + 26 = 50 and y 64 + 32 = 96.
 */
const keys = [...Array<string>(6).fill(greyKey), Colors.red, Colors.amber, Colors.green].map((fill, position) => ({
  fill,
  x: 24 + (position % 3) * 26,
  y: 64 + Math.floor(position / 3) * 16,
}))

/** A card terminal with a card in its slot. */
export function TerminalPicture({ lines, height }: TerminalPictureProps) {
  // The longest line and the number of lines both limit the size: one line of ten characters gets
  // 11.6, two of four get 14.
  const fontSize = Math.min(18, 116 / Math.max(...lines.map(({ length }) => length)), 28 / lines.length)
  return (
    <svg viewBox="0 0 120 152" height={height} aria-hidden style={{ flex: 'none', fontFamily: 'HelveticaNeue-Bold' }}>
      <ellipse cx={60} cy={142} rx={60} ry={5} fill={Colors.primaryBlue} opacity={0.15} />
      <rect x={25} y={100} width={70} height={40} rx={6} fill={Colors.primaryBlue} />
      <path d="M37 128h26m10 0h10" stroke={Colors.white} strokeWidth={4} strokeLinecap="round" />
      <rect x={12} y={6} width={96} height={112} rx={14} fill={Colors.ink} />
      <rect x={22} y={16} width={76} height={38} rx={5} fill={Colors.white} />
      {lines.map((line, row) => (
        <text
          key={line}
          x={60}
          y={35 + (row - (lines.length - 1) / 2) * fontSize * 1.1}
          fontSize={fontSize}
          fill={Colors.ink}
          textAnchor="middle"
          dominantBaseline="central"
        >
          {line}
        </text>
      ))}
      {keys.map((key, position) => (
        <rect key={position} {...key} width={20} height={10} rx={3} />
      ))}
    </svg>
  )
}
