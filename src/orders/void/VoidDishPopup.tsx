import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { isTablet, Styles, touch } from '../../common/theme'
import { keyboard } from '../../platform/keyboard'
import { useAppStore } from '../../store'
import { Choice, Field, Grid, NoteAlert, Section, useString } from '../../ui'
import { DishName, DishPopup, useChosenDish } from './DishPopup'
import { useDishWriter } from './useDishWriter'
import { voidAndTell } from './voidAndTell'

const reasons = ['dishOutOfStock', 'variantOutOfStock', 'addonOutOfStock'] as const

/** Takes a dish, or some of its units, off an order, and tells the kitchen where the restaurant wants that. */
export function VoidDishPopup() {
  const string = useString()
  const store = useAppStore()
  const write = useDishWriter()
  const dish = useChosenDish('voidItemVisible')
  const [choice, setChoice] = useState<(typeof reasons)[number] | 'typed'>(reasons[0])
  const [typed, setTyped] = useState('')

  const setItemToVoid = () => {
    const { order, bill, orderItemId, quantity } = dish
    const state = store.getState()
    const { user_id = '', user_name = '' } = state.user.loggedInUser_Details
    const reason = choice === 'typed' ? typed : string(choice)
    const by = { user_id: String(user_id), user_name }
    write(order, (draft, edit) => voidAndTell(edit, draft, bill, { orderItemId, quantity, reason, by }, state))
  }
  const choose = (reason: (typeof reasons)[number]) => {
    keyboard.dismiss()
    setChoice(reason)
  }
  const [before, after] = string('voidDishHeading', { itemName: '\0' }).split('\0')

  return (
    <DishPopup
      destroys
      dish={dish}
      title={string('voidDish')}
      description={
        <>
          {before}
          <DishName name={dish.name} />
          {after}
        </>
      }
      subHeading={string('enterDishQtyVoid')}
      onConfirm={setItemToVoid}
    >
      <Section title={string('selectReason')}>
        <Grid role="radiogroup" columns={isTablet ? 3 : 1}>
          {reasons.map((reason) => (
            <Choice key={reason} title={string(reason)} chosen={choice === reason} onPress={() => choose(reason)} />
          ))}
        </Grid>
        <Field
          hideWarning
          placeholder={string('enterAReason')}
          value={typed}
          onChangeText={setTyped}
          onFocus={() => setChoice('typed')}
          style={[styles.reason, choice === 'typed' && Styles.chosen]}
        />
        <VoidDishBanner />
      </Section>
    </DishPopup>
  )
}

const bulletKeys = ['voidDishBullet1', 'voidDishBullet2', 'voidDishBullet3'] as const

function VoidDishBanner() {
  const string = useString()
  const bullets = bulletKeys.map((key) => `•  ${string(key)}`)
  return <NoteAlert title={string('notesStar')} desc={[string('voidDishNotesHeading'), ...bullets].join('\n')} />
}

const styles = StyleSheet.create({
  reason: { height: touch(56) },
})
