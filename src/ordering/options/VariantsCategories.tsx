import type { Dispatch, Ref, SetStateAction } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, isTablet, Styles, touch, u } from '../../common/theme'
import type { AddOn, Option, OptionGroup } from '../../database/schema'
import { useNoteEntry } from '../../platform/Draft'
import { useMoney } from '../../shared/useMoney'
import { Button, Choice, Grid, gutter, MyAppText, Row, Ruled, Stepper, useString } from '../../ui'
import {
  addOnCount,
  chosenOf,
  isFull,
  isShort,
  stepAddOn,
  toggleOption,
  type Choices,
  type OptionSources,
} from './choices'
import { VariantsSubHeading } from './VariantsSubHeading'

interface Choosing {
  choices: Choices
  onChange: Dispatch<SetStateAction<Choices>>
}

interface VariantsCategoriesProps extends OptionSources, Choosing {
  /** Staff have tried to add the dish, so what is missing is pointed out. */
  submitted: boolean
  /** Gets the first group that lacks a choice. */
  firstShort: Ref<View>
}

/** The numbered groups of options, and after them the add-ons. */
export function VariantsCategories(props: VariantsCategoriesProps) {
  const { variationsList, addonsList, submitted, firstShort, ...choosing } = props
  const string = useString()
  const { choices } = choosing
  const short = variationsList.find((group) => isShort(choices, group))
  return (
    <View style={styles.sets}>
      {variationsList.map((group, position) => (
        <View
          key={group.group_id}
          ref={group === short ? firstShort : null}
          style={[styles.set, position > 0 && styles.divided]}
        >
          <VariantsSubHeading
            isVariant
            title={`${position + 1}: ${group.group_name}`}
            chosen={chosenOf(choices, group).length}
            min={group.min_choice ?? 0}
            max={group.max_choice ?? group.options.length}
            isOptional={group.choice_type === optional}
            submitted={submitted}
          />
          <Grid columns={isTablet ? 3 : 1}>
            {group.options.map((option) => (
              <VariantOption key={option.option_id} group={group} option={option} {...choosing} />
            ))}
          </Grid>
        </View>
      ))}
      {addonsList.length > 0 && (
        <View style={[styles.set, variationsList.length > 0 && styles.divided]}>
          <VariantsSubHeading
            isOptional
            title={`${variationsList.length + 1}: ${string('addOn')}`}
            chosen={choices.selectedAddons.length}
            min={0}
            max={addonsList.length}
          />
          <Ruled>
            {addonsList.map((addOn) => (
              <AddonOption key={addOn._id} addOn={addOn} {...choosing} />
            ))}
          </Ruled>
        </View>
      )}
    </View>
  )
}

const optional = 3

function VariantOption({ group, option, choices, onChange }: Choosing & { group: OptionGroup; option: Option }) {
  const money = useMoney()
  const isChosen = chosenOf(choices, group).includes(option)
  return (
    <Choice
      mark="checkbox"
      title={`${option.option_name} • (+${money(option.price)})`}
      chosen={isChosen}
      disabled={isFull(choices, group) && !isChosen}
      onPress={() => onChange((before) => toggleOption(before, group, option))}
    />
  )
}

function AddonOption({ addOn, choices, onChange }: Choosing & { addOn: AddOn }) {
  const string = useString()
  const money = useMoney()
  const noteEntry = useNoteEntry()
  const { name, price, max_qty } = addOn
  const count = addOnCount(choices, addOn)
  const step = (by: number) => onChange((before) => stepAddOn(before, addOn, by))
  return (
    <Row gap={isTablet ? 24 : 12} style={styles.addOn}>
      <View style={[Styles.grow, isTablet ? styles.priceBeside : styles.priceBelow]}>
        <MyAppText size={16} weight="medium" tone="ink">{`${name} (${string('max')}: ${max_qty})`}</MyAppText>
        <MyAppText money size={16} weight="bold" tone="ink">
          {money(price)}
        </MyAppText>
      </View>
      {count ? (
        <Stepper
          small
          inList
          label={name!}
          value={count}
          max={max_qty ?? undefined}
          onStep={step}
          style={styles.count}
        />
      ) : (
        <Button
          kind="outline"
          title={string('add').toUpperCase()}
          aria-label={`${string('add')} ${name}`}
          onPress={() => {
            noteEntry(true)
            step(1)
          }}
          style={styles.count}
        />
      )}
    </Row>
  )
}

const styles = StyleSheet.create({
  sets: { paddingHorizontal: gutter },
  set: { gap: u(12), paddingVertical: u(16) },
  divided: { borderTopWidth: 1, borderStyle: 'dashed', borderColor: Colors.lineStrong },
  addOn: { minHeight: touch(44) + u(12), paddingVertical: u(4) },
  priceBeside: { flexDirection: 'row', justifyContent: 'space-between', gap: u(12) },
  priceBelow: { alignItems: 'flex-start' },
  count: { width: isTablet ? u(286) : 3 * touch(44), minHeight: touch(44) },
})
