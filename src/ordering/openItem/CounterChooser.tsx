import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { Colors, Styles, touch, u } from '../../common/theme'
import type { KitchenCounter } from '../../database/schema'
import { Choice, Column, Icon, MyAppText, Ruled, Touchable, useString } from '../../ui'
import { toggled } from '../toggled'

interface CounterChooserProps {
  counters: readonly KitchenCounter[]
  chosen: readonly KitchenCounter[]
  onChange(chosen: KitchenCounter[]): void
}

/** Names the counters that get an open item's docket, and drops down to a list to tick them in. */
export function CounterChooser({ counters, chosen, onChange }: CounterChooserProps) {
  const string = useString()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <Column gap={8}>
      <Touchable aria-expanded={isOpen} onPress={() => setIsOpen(!isOpen)} style={styles.header}>
        <MyAppText numberOfLines={1} size={16} tone={chosen.length ? 'ink' : 'quiet'} style={Styles.grow}>
          {chosen.map(({ counter_name }) => counter_name).join(', ') || string('selectPrinter')}
        </MyAppText>
        <Icon name={isOpen ? 'up' : 'down'} size={u(20)} />
      </Touchable>
      {isOpen && (
        <Ruled style={Styles.card}>
          {counters.map((counter) => (
            <Choice
              key={counter._id}
              bare
              mark="checkbox"
              title={counter.counter_name ?? ''}
              chosen={chosen.some((each) => idOf(each) === idOf(counter))}
              onPress={() => onChange(toggled(chosen, counter, idOf))}
              style={styles.counter}
            />
          ))}
        </Ruled>
      )}
    </Column>
  )
}

const idOf = ({ kitchen_counter_id }: KitchenCounter) => kitchen_counter_id

const styles = StyleSheet.create({
  header: {
    height: touch(56),
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: u(12),
    borderWidth: 1,
    borderRadius: u(4),
    borderColor: Colors.lineStrong,
  },
  counter: { minHeight: touch(56), paddingHorizontal: u(16) },
})
