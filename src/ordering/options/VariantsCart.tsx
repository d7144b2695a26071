import { StyleSheet } from 'react-native'
import { Colors, u } from '../../common/theme'
import { Column, MyAppText, useString } from '../../ui'
import { chosenOf, type Choices, type OptionSources } from './choices'
import { letterAt } from './letterAt'

/** What has been chosen so far, to be read back to the guest. */
export function VariantsCart({ variationsList, addonsList, choices }: OptionSources & { choices: Choices }) {
  const string = useString()
  const sections = variationsList.map((group) => ({
    title: group.group_name,
    entries: chosenOf(choices, group).map(({ option_name }) => option_name),
  }))
  if (addonsList.length) {
    const entries = choices.selectedAddons.map(({ name, qty }) => `${name}. ${qty}`)
    sections.push({ title: string('chosenAddOn'), entries })
  }
  if (!sections.length) return null
  return (
    <Column gap={16} style={styles.summary}>
      {sections.map(({ title, entries }, position) => (
        <Column key={position} gap={4}>
          <MyAppText size={14} tone="quiet">{`${position + 1}: ${title}`}</MyAppText>
          {entries.map((entry, place) => (
            <MyAppText key={place} size={18} weight="medium" tone="ink">{`${letterAt(place)}. ${entry}`}</MyAppText>
          ))}
          {entries.length === 0 && (
            <MyAppText size={18} tone="quiet">
              {string('none')}
            </MyAppText>
          )}
        </Column>
      ))}
    </Column>
  )
}

const styles = StyleSheet.create({
  summary: { padding: u(16), backgroundColor: Colors.mist },
})
