/*
 * Shows samples of the kit's controls with just enough state to try them. `Controls` holds which
 * popup is open, mounts it only for that time and hands it `close`, which resets that state. The
 * steppers and the form keep their own sample values, and nothing is saved.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import {
  Badge,
  Button,
  Choice,
  Column,
  Disc,
  Field,
  Grid,
  Popup,
  Question,
  Row,
  Section,
  Stepper,
  Tabs,
  ToolButton,
} from '..'
import { u } from '../../common/theme'

/**
 * `as const` keeps the names literal, as the `kind` of a button needs them; each one also serves
 * as the key and the title of its button.
 */
const kinds = ['primary', 'go', 'danger', 'outline', 'plain', 'dangerOutline', 'link', 'dangerLink'] as const
const floors = [
  { key: 0, title: 'Ground Floor', count: 12 },
  { key: 1, title: 'Verandah', count: 2 },
]

/** What the working screens are put together from. */
export function Controls() {
  // One value instead of two flags, so the form and the question can't be open together.
  const [open, setOpen] = useState<'form' | 'question' | null>(null)
  const close = () => setOpen(null)
  return (
    <Column gap={12} style={styles.column}>
      <Grid columns={3}>
        {kinds.map((kind) => (
          <Button key={kind} kind={kind} title={kind} />
        ))}
        <Button disabled title="disabled" />
      </Grid>
      <Row gap={12}>
        <ToolButton icon="print" label="Printers" count={1} />
        <Badge count={12} tone="blue" />
        <Disc icon="cash" tone="green" size={48} />
        <Button kind="outline" title="Form" onPress={() => setOpen('form')} />
        <Button kind="outline" title="Question" onPress={() => setOpen('question')} />
      </Row>
      <Steppers />
      {open === 'form' && <Form close={close} />}
      {open === 'question' && (
        <Question
          band
          icon="warning"
          tone="amber"
          heading="Cash Not Tallied"
          text="Count the drawer again, or call the manager."
          onClose={close}
          footer={<Button main grow title="Count again" onPress={close} />}
        />
      )}
    </Column>
  )
}

function Steppers() {
  // Shared by all four steppers, so a step on any of them changes the number on every one.
  const [count, setCount] = useState(0)
  // Adds to the latest count rather than to the one last drawn: two steps of 1 from 0 before a
  // redraw give 2.
  const step = (by: number) => setCount((before) => before + by)
  return (
    <Row gap={12}>
      <Stepper label="Guests" value={count} min={-99} onStep={step} />
      <ScrollView style={styles.list}>
        {['Satay', 'Laksa', 'Cendol'].map((dish) => (
          <Stepper key={dish} small inList label={dish} value={count} onStep={step} />
        ))}
      </ScrollView>
    </Row>
  )
}

/**
 * Mounted only while it is open, so each opening starts again with the first floor, "36.00" and
 * "Tip".
 */
function Form({ close }: { close(): void }) {
  // Holds the `key` of a floor, not its place in the list; 0 is the key of "Ground Floor".
  const [floor, setFloor] = useState(0)
  const [amount, setAmount] = useState('36.00')
  // One flag drives both radio choices, so exactly one of "Tip" and "Other" is chosen. "Print" and
  // "Refund" don't depend on it and never change.
  const [isTip, setTip] = useState(true)
  return (
    <Popup
      title="Cash In"
      width={778}
      onClose={close}
      top={<Tabs even tabs={floors} chosen={floor} onChoose={(key) => setFloor(key)} />}
      footer={<Button main grow title="Done" onPress={close} />}
    >
      <Section>
        <Field amount label="Amount" unit="RM" value={amount} onChangeText={setAmount} />
        <Field placeholder="Staff name" />
      </Section>
      <Section title="Reason">
        <Grid columns={2}>
          <Choice mark="radio" title="Tip" chosen={isTip} onPress={() => setTip(true)} />
          <Choice mark="radio" title="Other" note="Say what" chosen={!isTip} onPress={() => setTip(false)} />
          <Choice mark="checkbox" title="Print" chosen />
          <Choice title="Refund" chosen={false} disabled />
        </Grid>
      </Section>
    </Popup>
  )
}

const styles = StyleSheet.create({
  column: { width: u(480), maxWidth: '100%' },
  list: { height: u(100) },
})
