import { Children, type ReactNode } from 'react'
import { StyleSheet, View, type ViewProps } from 'react-native'
import { Colors, isTablet, Styles, u } from '../common/theme'
import { MyAppText } from './MyAppText'

/** The margin of a popup's content. */
export const gutter = u(isTablet ? 24 : 16)

interface LineProps extends ViewProps {
  /** Between the children, in sizes of the kit. */
  gap?: number
  /** Takes the room that its neighbours leave. */
  grow?: boolean
}

/** Side by side, on one middle line; `between` puts the first and the last at the edges. */
export function Row({ gap, grow, between, style, ...view }: LineProps & { between?: boolean }) {
  return <View {...view} style={[styles.row, between && styles.between, grow && Styles.grow, gapOf(gap), style]} />
}

export function Column({ gap, grow, style, ...view }: LineProps) {
  return <View {...view} style={[grow && Styles.grow, gapOf(gap), style]} />
}

/**
 * A part of a screen whose size doesn't depend on what is in it, so that a change inside lays out nothing around it.
 * The browser grants that to no member of a row or column, hence the second view.
 */
export function Pane({ children, ...view }: ViewProps) {
  return (
    <View {...view}>
      <View style={[StyleSheet.absoluteFill, Styles.contained]}>{children}</View>
    </View>
  )
}

/** Cells of equal width, and of equal height within a row. */
export function Grid({ columns, gap = 8, style, ...view }: Omit<LineProps, 'grow'> & { columns: number }) {
  const grid: object = { display: 'grid', gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }
  return <View {...view} style={[grid, gapOf(gap), style]} />
}

/** Its children one over another, with a line between each two. */
export function Ruled({ children, ...view }: ViewProps) {
  return (
    <View {...view}>
      {Children.map(Children.toArray(children), (child, position) => (
        <View style={position > 0 && styles.rule}>{child}</View>
      ))}
    </View>
  )
}

/** A part of a popup, under a band that names it when it has a title. */
export function Section({ title, gap = 8, children }: { title?: string; gap?: number; children?: ReactNode }) {
  return (
    <View>
      {title !== undefined && (
        <View style={styles.band}>
          <MyAppText size={16} weight="medium" tone="ink">
            {title}
          </MyAppText>
        </View>
      )}
      {Boolean(children) && <View style={[styles.inside, gapOf(gap)]}>{children}</View>}
    </View>
  )
}

const gaps = new Map<number, object>()

/** Ready-made, so that drawing a row makes no style of its own. */
function gapOf(gap: number | undefined): object | undefined {
  if (!gap) return undefined
  if (!gaps.has(gap)) gaps.set(gap, StyleSheet.create({ style: { gap: u(gap) } }).style)
  return gaps.get(gap)
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  between: { justifyContent: 'space-between' },
  rule: { borderTopWidth: 1, borderTopColor: Colors.line },
  band: {
    minHeight: u(48),
    justifyContent: 'center',
    paddingHorizontal: gutter,
    paddingVertical: u(8),
    backgroundColor: Colors.mist,
  },
  inside: { paddingHorizontal: gutter, paddingVertical: u(16) },
})
