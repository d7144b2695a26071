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
export function CounterChooser(props: CounterChooserProps) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <Column gap={8}>
      <CustomDropdownHeader chosen={props.chosen} isOpen={isOpen} setIsOpen={setIsOpen} />
      {isOpen && <CustomDropdownBody {...props} />}
    </Column>
  )
}

interface CustomDropdownHeaderProps extends Pick<CounterChooserProps, 'chosen'> {
  isOpen: boolean
  setIsOpen(isOpen: boolean): void
}

function CustomDropdownHeader({ chosen, isOpen, setIsOpen }: CustomDropdownHeaderProps) {
  const string = useString()
  return (
    <Touchable aria-expanded={isOpen} onPress={() => setIsOpen(!isOpen)} style={styles.header}>
      <MyAppText numberOfLines={1} size={16} tone={chosen.length ? 'ink' : 'quiet'} style={Styles.grow}>
        {chosen.map(({ counter_name }) => counter_name).join(', ') || string('selectPrinter')}
      </MyAppText>
      <Icon name={isOpen ? 'up' : 'down'} size={u(20)} />
    </Touchable>
  )
}

function CustomDropdownBody({ counters, chosen, onChange }: CounterChooserProps) {
  const addRemoveKitchenCounter = (counter: KitchenCounter) => onChange(toggled(chosen, counter, idOf))
  return (
    <Ruled style={Styles.card}>
      {counters.map((counter) => (
        <Choice
          key={counter._id}
          bare
          mark="checkbox"
          title={counter.counter_name ?? ''}
          chosen={chosen.some((each) => idOf(each) === idOf(counter))}
          onPress={() => addRemoveKitchenCounter(counter)}
          style={styles.counter}
        />
      ))}
    </Ruled>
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
