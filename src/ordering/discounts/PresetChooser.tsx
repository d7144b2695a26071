/*
 * Lists the presets whose code contains the search text and puts the tapped one into the form.
 * Typing in the search goes through searchPresets, which also drops the chosen preset, so a hidden
 * one can't be applied.
 */
import { StyleSheet } from 'react-native'
import { isTablet, touch } from '../../common/theme'
import type { Discount } from '../../database/schema'
import { NoDraft } from '../../platform/Draft'
import { showToast } from '../../platform/toast'
import { useAppSelector } from '../../store'
import { Choice, Field, Grid, Section, useString } from '../../ui'
import type { FormProps } from './DiscountTabs'
import { searchPresets } from './form'
import { matching, refusalOf } from './presets'

interface PresetChooserProps extends FormProps {
  /**
   * Keep passing the same objects while the popup is open: the chosen preset is recognised by
   * identity, not by its _id, so fresh copies would leave it unmarked.
   */
  presets: readonly Discount[]
  isFromCartScreen: boolean
}

/** The restaurant's ready-made discounts. One that can't be given now is faint, and says why when it is tapped. */
export function PresetChooser({ form, setForm, presets, isFromCartScreen }: PresetChooserProps) {
  const string = useString()
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  return (
    <Section title={string('addPresetDiscount')}>
      <NoDraft>
        <Field
          hideWarning
          icon="search"
          placeholder={string('searchForPresetDiscount')}
          value={form.search}
          onChangeText={(search) => setForm(searchPresets(form, search))}
          style={styles.search}
        />
      </NoDraft>
      <Grid columns={3}>
        {matching(presets, form.search).map((preset) => {
          // Worked out on each render, so a limited preset on an order turns faint when the
          // connection goes and can be tapped again when it returns. A preset that is already
          // chosen stays in the form.
          const refusal = refusalOf(preset, isFromCartScreen, isOnline)
          return (
            <Choice
              key={preset._id}
              title={preset.code ?? ''}
              chosen={preset === form.preset}
              onPress={() => (refusal ? showToast(string(refusal)) : setForm({ ...form, preset }))}
              style={[!isTablet && styles.narrow, refusal && styles.refused]}
            />
          )
        })}
      </Grid>
    </Section>
  )
}

const styles = StyleSheet.create({
  search: { height: touch(56) },
  narrow: { paddingHorizontal: 4 },
  refused: { opacity: 0.5 },
})
