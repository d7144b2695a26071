import { useState, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { StyleSheet, Text, View } from 'react-native'
import { Touchable } from '../../src/ui/Touchable'

/** What stands under the finger after so many changes. `key` makes something to press that has this name. */
type Scene = (changes: number, key: (name: string, told?: string, mark?: ReactNode) => ReactNode) => ReactNode

const scenes: Record<string, Scene> = {
  'its figures change': (changes, key) => key(`${changes || ''} Laksa RM ${changes * 1200.5}`, 'Laksa'),
  'it is marked as chosen': (changes, key) => key('Past', 'Past', changes % 2 === 1 && <View />),
  'its name changes': (changes, key) => key(['Accept', 'Prepare', 'Complete', 'Print'][changes]),
  'another order comes in its place': (changes, key) => (
    <View role="region" aria-label={`#${changes}`}>
      {key('Complete', `#${changes}`)}
    </View>
  ),
  'the next row slides up': (changes, key) =>
    ['Satay', 'Laksa', 'Rojak', 'Cendol'].slice(changes).map((row) => <View key={row}>{key('One less', row)}</View>),
  'something opens over it': (changes, key) => (
    <>
      {key('Open')}
      {changes % 2 === 1 && <View style={styles.cover}>{key('Pay')}</View>}
    </>
  ),
  'it uncovers something': (changes, key) => (
    <>
      {key('Create Order')}
      {changes === 0 && <View style={styles.cover}>{key('Add Item')}</View>}
    </>
  ),
  'its neighbour is as near': (_, key) => (
    <View style={styles.neighbours}>
      {key('1')}
      {key('2')}
    </View>
  ),
}

/** Each press changes the scene after these times, in milliseconds. */
function Stage({ name, delays }: { name: string; delays: readonly number[] }) {
  const [changes, setChanges] = useState(0)
  const press = (told: string) => {
    pressed.push(told)
    for (const delay of delays) {
      if (delay) setTimeout(() => setChanges((count) => count + 1), delay)
      else setChanges(changes + 1)
    }
  }
  const key: Parameters<Scene>[1] = (title, told = title, mark) => (
    <Touchable onPress={() => press(told)} style={styles.key}>
      <Text>{title}</Text>
      {mark}
    </Touchable>
  )
  return <View>{scenes[name](changes, key)}</View>
}

const styles = StyleSheet.create({
  key: { width: 200, height: 60 },
  cover: { position: 'absolute', top: 0, left: 0 },
  neighbours: { flexDirection: 'row', marginLeft: -100 },
})

const pressed: string[] = []
const root = createRoot(document.body.appendChild(document.createElement('div')))

window.pressed = pressed
window.play = (name, delays) => {
  pressed.length = 0
  root.render(<Stage key={performance.now()} name={name} delays={delays} />)
}

declare global {
  interface Window {
    pressed: string[]
    play(scene: string, delays: readonly number[]): void
  }
}
