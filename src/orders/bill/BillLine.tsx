import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, font, Styles, u } from '../../common/theme'
import { Button, MyAppText, Row, ToolButton, useString } from '../../ui'
import { controlWidth, panel } from '../panelStyles'

interface BillLineProps {
  label: ReactNode
  value?: string
  look?: 'quiet' | 'total'
  /** What a screen reader calls the cross, and what it does. */
  remove?: { name: string; onPress(): void } | false
  /** In place of value and cross. */
  children?: ReactNode
}

/** A line of the bill: its amount stands under the dishes' prices. */
export function BillLine({ label, value, look, remove, children }: BillLineProps) {
  const string = useString()
  const weight = look === 'total' ? 'bold' : 'regular'
  const tone = look === 'quiet' ? 'quiet' : 'ink'
  return (
    <Row style={styles.line}>
      <MyAppText size={14} weight={weight} tone={tone} style={styles.label}>
        {label}
      </MyAppText>
      {children ?? (
        <>
          <MyAppText size={14} weight={weight} tone={tone} money style={styles.value}>
            {value}
          </MyAppText>
          <View style={panel.control}>
            {remove && (
              <ToolButton
                icon="cancel"
                label={`${string('remove')} ${remove.name}`}
                color={Colors.red}
                onPress={remove.onPress}
                style={styles.cross}
              />
            )}
          </View>
        </>
      )}
    </Row>
  )
}

/** A word to press at the right end of a line. */
export function BillLink({ title, label, onPress }: { title: string; label?: string; onPress(): void }) {
  return (
    <Button kind="link" title={title} aria-label={label} onPress={onPress} style={styles.link} textStyle={linkText} />
  )
}

export const DottedRule = () => <View style={[panel.wide, styles.rule]} />

const styles = StyleSheet.create({
  line: { minHeight: u(32) },
  label: { ...Styles.grow, paddingRight: u(8), paddingVertical: u(4) },
  /** The name of a promotion can be long, and must leave room for what it is and for the cross. */
  value: { maxWidth: '60%', ...({ whiteSpace: 'normal' } as object) },
  cross: { width: controlWidth, height: controlWidth },
  link: { marginRight: u(4) },
  linkText: { fontSize: u(14) },
  rule: { marginVertical: u(8), borderTopWidth: 1, borderStyle: 'dashed', borderColor: Colors.lineStrong },
})

const linkText = [styles.linkText, font.bold]
