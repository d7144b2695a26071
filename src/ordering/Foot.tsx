import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { Colors, Styles, touch, u } from '../common/theme'
import { Button, Figure, MyAppText, Row, type ButtonProps } from '../ui'

/** The buttons that end a panel. */
export function Foot({ children }: { children: ReactNode }) {
  return (
    <Row gap={8} style={styles.foot}>
      {children}
    </Row>
  )
}

/** The one that the panel is there for. */
export function FootButton(props: ButtonProps) {
  return <Button main grow {...props} style={styles.button} />
}

/** The figure that a guest hears; it stays above the foot while the rest scrolls. */
export function TotalRow({ title, amount }: { title: string; amount: string }) {
  return (
    <Row gap={8} style={styles.total}>
      <MyAppText size={18} weight="bold" tone="ink" numberOfLines={1}>
        {title}
      </MyAppText>
      <Figure size={28}>{amount}</Figure>
    </Row>
  )
}

const styles = StyleSheet.create({
  foot: { ...Styles.foot, paddingHorizontal: u(16), paddingVertical: u(12) },
  button: { minHeight: touch(60) },
  total: {
    height: u(56),
    paddingHorizontal: u(16),
    borderTopWidth: 1,
    borderStyle: 'dashed',
    borderColor: Colors.hint,
  },
})
