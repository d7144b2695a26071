/*
 * Draws a card whose colours and sign follow from one of three states, with the caller's content
 * beside the sign and an optional action after it. It keeps no state of its own.
 */
import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, Styles, touch, u } from '../common/theme'
import { Icon, Row, toneColors } from '../ui'

/**
 * A fine card has colour on its left edge alone; the other two are framed in the same colour as
 * the edge, and a failing one is tinted as well.
 */
const looks = {
  fine: { icon: 'done', ink: toneColors.green, edge: Colors.green, frame: Colors.line, fill: Colors.white },
  busy: { icon: 'warning', ink: toneColors.amber, edge: Colors.amber, frame: Colors.amber, fill: Colors.white },
  failing: { icon: 'alert', ink: toneColors.red, edge: Colors.red, frame: Colors.red, fill: Colors.redTint },
} as const

interface StatusCardProps {
  state: keyof typeof looks
  /** Beside the sign. */
  children: ReactNode
  /** At the right end, or below where there is no room. */
  action?: ReactNode
}

/** A line about one printer, whose edge and sign say how it is. */
export function StatusCard({ state, children, action }: StatusCardProps) {
  const { icon, ink, edge, frame, fill } = looks[state]
  // The left colour overrides the general one on that side, which keeps the edge distinct from a
  // plain frame.
  const colors = { borderColor: frame, borderLeftColor: edge, backgroundColor: fill }
  return (
    <View role="listitem" style={[Styles.card, styles.card, colors]}>
      <Row gap={12} style={styles.main}>
        <Icon name={icon} size={u(28)} color={ink} />
        <View style={Styles.grow}>{children}</View>
      </Row>
      {action}
    </View>
  )
}

/**
 * The main part starts from a width of 120 and grows. When the action no longer fits beside that,
 * the card wraps and puts it below, still at the right end.
 */
const styles = StyleSheet.create({
  card: {
    minHeight: touch(66),
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: u(8),
    paddingHorizontal: u(12),
    paddingVertical: u(8),
    borderLeftWidth: u(6),
  },
  main: { flexGrow: 1, flexShrink: 1, flexBasis: u(120) },
})
