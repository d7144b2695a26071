import { useLayoutEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, Styles, touch, u } from '../../common/theme'
import type { KitchenCounter } from '../../database/schema'
import { bringIntoSight } from '../../platform/bringIntoSight'
import { Choice, Icon, MyAppText, Ruled, Touchable, useString } from '../../ui'
import { toggled } from '../toggled'

interface CounterChooserProps {
  counters: readonly KitchenCounter[]
  openItemKitchenCounters: readonly KitchenCounter[]
  setOpenItemKitchenCounters(chosen: KitchenCounter[]): void
}

/** Names the counters that get an open item's docket, and drops down to a list to tick them in. */
export function CounterChooser(props: CounterChooserProps) {
  const [isOpen, setIsOpen] = useState(false)
  const chooser = useRef<View>(null)
  // On a phone the list drops down below the panel's edge.
  useLayoutEffect(() => {
    if (isOpen) bringIntoSight(chooser.current)
  }, [isOpen])
  return (
    <View ref={chooser} style={styles.chooser}>
      <CustomDropdownHeader {...props} isOpen={isOpen} setIsOpen={setIsOpen} />
      {isOpen && <CustomDropdownBody {...props} />}
    </View>
  )
}

interface CustomDropdownHeaderProps extends Pick<CounterChooserProps, 'openItemKitchenCounters'> {
  isOpen: boolean
  setIsOpen(isOpen: boolean): void
}

function CustomDropdownHeader({ openItemKitchenCounters: chosen, isOpen, setIsOpen }: CustomDropdownHeaderProps) {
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

function CustomDropdownBody({ counters, openItemKitchenCounters, setOpenItemKitchenCounters }: CounterChooserProps) {
  const addRemoveKitchenCounter = (counter: KitchenCounter) =>
    setOpenItemKitchenCounters(toggled(openItemKitchenCounters, counter, idOf))
  return (
    <Ruled style={Styles.card}>
      {counters.map((counter) => (
        <Choice
          key={counter._id}
          bare
          mark="checkbox"
          title={counter.counter_name ?? ''}
          chosen={openItemKitchenCounters.some((each) => idOf(each) === idOf(counter))}
          onPress={() => addRemoveKitchenCounter(counter)}
          style={styles.counter}
        />
      ))}
    </Ruled>
  )
}

const idOf = ({ kitchen_counter_id }: KitchenCounter) => kitchen_counter_id

const styles = StyleSheet.create({
  chooser: { gap: u(8) },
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
