/*
 * Lays out a bar with a leave button, a title that may run to three lines, and whatever buttons
 * the caller passes as children. The caller decides what leaving does, while the counter's name is
 * read from the store here.
 */
import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { Colors, isTablet, u } from '../common/theme'
import { string } from '../i18n'
import { useAppSelector } from '../store'
import { selectCounterName } from '../store/selectors/cashiers'
import { BillCounterSubHeading, Column, MyAppText, Row, ToolButton } from '../ui'

interface TitleBarProps {
  title: string
  /**
   * Serves both as the icon's name and as the key of the label's text, so a new value needs an
   * icon and a translation.
   */
  leave: 'close' | 'back'
  onLeave(): void
  /** The buttons at the right. */
  children: ReactNode
}

/** Heads the screens that take money, and says at which billing counter it will be recorded. */
export function TitleBar({ title, leave, onLeave, children }: TitleBarProps) {
  // Without a name the line below the title is left out. `Boolean` turns the condition into a
  // plain false, so that no bare string ends up outside a text element.
  const counter_name = useAppSelector(selectCounterName)
  return (
    <Row gap={isTablet ? 12 : 4} style={styles.bar}>
      <ToolButton icon={leave} label={string(leave)} onPress={onLeave} />
      <Column grow>
        <MyAppText role="heading" size={isTablet ? 24 : 16} weight="bold" tone="ink" numberOfLines={3}>
          {title}
        </MyAppText>
        {Boolean(counter_name) && (
          <BillCounterSubHeading
            subHeading={string('paymentBillingCounter', { counter_name })}
            textStyles={styles.counter}
          />
        )}
      </Column>
      {children}
    </Row>
  )
}

const styles = StyleSheet.create({
  bar: {
    minHeight: u(isTablet ? 80 : 64),
    paddingLeft: u(isTablet ? 12 : 4),
    paddingRight: u(16),
    paddingVertical: u(4),
    borderBottomWidth: 1,
    borderBottomColor: Colors.line,
  },
  counter: { fontSize: u(isTablet ? 14 : 12), color: Colors.darkGray },
})
