import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { Modal, ModalHost } from '../../src/platform/Modal'
import { Touchable } from '../../src/ui/Touchable'

/** What lies under the finger after so many changes. `key` makes something to press that has this name. */
type Scene = (changes: number, key: (name: string, mark?: ReactNode) => ReactNode) => ReactNode

const steps = ['Accept', 'Prepare', 'Complete', 'Print', 'Close', 'Reopen']
const dishes = ['Satay', 'Laksa', 'Rojak', 'Cendol', 'Popiah', 'Murtabak']

const scenes: Record<string, Scene> = {
  'its figures change': (changes, key) => key(`${changes || ''} Laksa RM ${changes * 1200.5}`),
  'it is marked as chosen': (changes, key) => key('Past', changes % 2 === 1 && <View />),
  'a field beside it changes': (changes, key) => [key('Pay'), <Text key="sum">{steps[changes]}</Text>],
  'the finger goes to and fro between it and its neighbour': (_, key) => (
    <View style={styles.neighbours}>
      {key('1')}
      {key('2')}
    </View>
  ),
  'the next step comes up beside it': (changes, key) => (
    <View style={[styles.steps, changes % 2 === 1 && styles.second]}>
      <View key={changes}>{key(steps[changes])}</View>
    </View>
  ),
  'options come over it and its neighbour': (changes, key) => (
    <>
      <View style={[styles.neighbours, changes > 0 && styles.covered]}>
        {key('Teh Tarik')}
        {key('Nasi Putih')}
      </View>
      {changes > 0 && (
        <View style={styles.screen}>
          {key('Ais')}
          {key('Panas')}
        </View>
      )}
    </>
  ),
  'it slides close to the finger': (changes, key) => (
    <View style={changes % 2 === 1 ? styles.near : styles.far}>{key('Delete')}</View>
  ),
  'an order opens beside its card': (changes, key) => (
    <View style={styles.neighbours}>
      {key('Teh Tarik')}
      {changes > 0 && (
        <View role="region" aria-label={`#${changes}`}>
          {key('Complete')}
        </View>
      )}
    </View>
  ),

  'its name changes': (changes, key) => key(steps[changes]),
  'another order takes over the panel': (changes, key) => (
    <View role="region" aria-label={`#${changes}`}>
      {key('Complete')}
    </View>
  ),
  'the next row slides up': (changes, key) =>
    dishes.slice(changes).map((dish) => <View key={dish}>{key('One less')}</View>),
  'a popup opens or closes': (changes, key) => (
    <>
      {key('Open')}
      <Modal visible={changes % 2 === 1}>{key('Pay')}</Modal>
    </>
  ),
  'a notice comes or goes': (changes, key) => (
    <>
      {key('Create Order')}
      {changes % 2 === 1 && <View style={styles.notice}>{key('Print Again')}</View>}
    </>
  ),
  'another list is shown': (changes, key) => (
    <ScrollView key={changes} style={styles.list}>
      {dishes.map((dish) => (
        <View key={dish}>{key(dish)}</View>
      ))}
    </ScrollView>
  ),
}

/** `changesItself`: a press leaves it as it is. */
interface Play {
  scene: string
  changesItself: boolean
  changes: number
}

function Stage({ scene, changesItself, changes }: Play) {
  const onPress = () => {
    pressed.push(performance.now())
    if (!changesItself) change()
  }
  const key: Parameters<Scene>[1] = (title, mark) => (
    <Touchable onPress={onPress} style={styles.key}>
      <Text>{title}</Text>
      {mark}
    </Touchable>
  )
  return <ModalHost>{scenes[scene](changes, key)}</ModalHost>
}

const styles = StyleSheet.create({
  key: { width: 200, height: 60 },
  notice: { position: 'absolute', top: 0, left: 0 },
  list: { height: 120, flexGrow: 0 },
  steps: { alignItems: 'flex-start' },
  second: { marginLeft: 200 },
  far: { marginTop: 200 },
  near: { marginTop: 36 },
  neighbours: { flexDirection: 'row', marginLeft: -100 },
  covered: { visibility: 'hidden' } as object,
  screen: { position: 'absolute', top: 0, left: -100, flexDirection: 'row' },
})

const root = createRoot(document.body.appendChild(document.createElement('div')))
const pressed: number[] = []
let current: Play

function draw(next: Play): void {
  current = next
  flushSync(() => root.render(<Stage key={next.scene} {...next} />))
}

const change = () => draw({ ...current, changes: current.changes + 1 })

window.stage = {
  play(scene, changesItself) {
    pressed.length = 0
    draw({ scene, changesItself, changes: 0 })
  },
  change,
  pressed,
}

declare global {
  interface Window {
    stage: {
      play(scene: string, changesItself: boolean): void
      change(): void
      /** When presses have counted. */
      pressed: number[]
    }
  }
}
