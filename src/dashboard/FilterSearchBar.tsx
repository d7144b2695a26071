/*
 * Draws the search bar: a button that names the current filter, the text field, and the dropdown
 * of filters while it is open. The filter and the open state live in the store, while the text
 * belongs to the parent and comes in with its setter. Choosing an option sets the filter in the
 * store, which changes the button's title, the placeholder and the keyboard, and then moves the
 * focus to the field.
 */
import { Armchair, Hash, ReceiptText, UserRound } from 'lucide-react'
import { memo, useRef } from 'react'
import { StyleSheet, View, type TextInput } from 'react-native'
import { Colors, isTablet, Shadows, touch, u } from '../common/theme'
import { useBackPress } from '../platform/backPress'
import { keyboard } from '../platform/keyboard'
import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { setPopupVisible } from '../store/popup'
import { Column, Field, Icon, MyAppText, Row, Touchable, useString, type IconName } from '../ui'
import { listMargin } from './CardGrid'
import { filters, isFilterKey, type FilterKey } from './search'

interface FilterSearchBarProps {
  text: string
  setText(text: string): void
}

/** What to search by, and the text to search for. */
export const FilterSearchBar = memo(function FilterSearchBar({ text, setText }: FilterSearchBarProps) {
  const string = useString()
  const dispatch = useAppDispatch()
  // A stored filter that is no known key falls back to "order", so that the lookups of placeholder
  // and title below always find an entry.
  const filter = useAppSelector(({ dashboard }) => (isFilterKey(dashboard.filter) ? dashboard.filter : 'order'))
  const isChoosing = useAppSelector(({ popup }) => popup.filterOptionsVisible)
  const field = useRef<TextInput>(null)

  // Serves both the button and the back press, which is passed isChoosing along with it. It flips
  // the state as last drawn, so while the dropdown is open either of them closes it.
  const toggle = () => {
    keyboard.dismiss()
    dispatch(setPopupVisible('filterOptionsVisible', !isChoosing))
    return true
  }
  // Focus goes to the field so that staff can type at once after choosing. The popup flag isn't
  // touched here; the dropdown shows for as long as the store holds filterOptionsVisible.
  const choose = (payload: FilterKey) => {
    dispatch({ type: ActionTypes.SET_FILTER, payload })
    field.current?.focus()
  }
  useBackPress(toggle, isChoosing)

  return (
    <Row gap={8} style={styles.bar}>
      <Filter title={string(filter)} isOpen={isChoosing} onPress={toggle} />
      <Column grow>
        <Field
          ref={field}
          hideWarning
          icon="search"
          inputMode={filter === 'phone' ? 'numeric' : 'text'}
          placeholder={string(filters[filter].placeholder)}
          value={text}
          onChangeText={setText}
          inputStyle={styles.input}
        />
      </Column>
      {isChoosing && <FilterDropdown chosen={filter} onChoose={choose} />}
    </Row>
  )
})

/**
 * The title is cut to one line because the button has a fixed width; aria-expanded tells a screen
 * reader what the arrow shows.
 */
function Filter({ title, isOpen, onPress }: { title: string; isOpen: boolean; onPress(): void }) {
  return (
    <Touchable aria-haspopup="menu" aria-expanded={isOpen} onPress={onPress} style={styles.filter}>
      <MyAppText size={16} weight="bold" tone="ink" numberOfLines={1}>
        {title}
      </MyAppText>
      <Icon name={isOpen ? 'up' : 'down'} size={u(20)} color={Colors.ink} />
    </Touchable>
  )
}

/**
 * The Record type makes the compiler ask for an icon whenever a filter key is added. An entry is
 * either a Lucide component or the name of one of the app's own icons.
 */
const icons: Record<FilterKey, IconName> = {
  table: Armchair,
  name: UserRound,
  order: Hash,
  phone: 'phone',
  invoice: ReceiptText,
}

/**
 * The options stand in the order in which the filters object lists its keys. Object.keys is typed
 * as plain strings, hence the cast.
 */
function FilterDropdown({ chosen, onChoose }: { chosen: FilterKey; onChoose(key: FilterKey): void }) {
  return (
    <View role="radiogroup" style={styles.dropdown}>
      {(Object.keys(filters) as FilterKey[]).map((key) => (
        <FilterOption key={key} option={key} isActive={key === chosen} onPress={() => onChoose(key)} />
      ))}
    </View>
  )
}

/**
 * Colour, weight and background show the choice to the eye, aria-checked to a screen reader; all
 * follow isActive, so they can't disagree.
 */
function FilterOption({ option, isActive, onPress }: { option: FilterKey; isActive: boolean; onPress(): void }) {
  const string = useString()
  return (
    <Touchable role="radio" aria-checked={isActive} onPress={onPress} style={[styles.option, isActive && styles.on]}>
      <Icon name={icons[option]} size={u(20)} color={isActive ? Colors.blueInk : Colors.textColor} />
      <MyAppText size={16} weight={isActive ? 'bold' : 'regular'} tone={isActive ? 'blue' : 'ink'}>
        {string(option)}
      </MyAppText>
    </Touchable>
  )
}

/**
 * The dropdown is placed absolutely from the bar's lower edge, so opening it doesn't push the
 * cards down. The bar's zIndex lifts it over the list that follows; without it the cards could
 * cover the options.
 */
const styles = StyleSheet.create({
  bar: { zIndex: 1, paddingHorizontal: listMargin, paddingTop: listMargin },
  filter: {
    width: u(isTablet ? 128 : 112),
    height: touch(48),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: u(12),
    borderWidth: 1,
    borderRadius: u(4),
    borderColor: Colors.lineStrong,
    backgroundColor: Colors.white,
  },
  input: { textOverflow: 'ellipsis' } as object,
  dropdown: {
    position: 'absolute',
    top: '100%',
    left: listMargin,
    width: u(240),
    marginTop: u(4),
    padding: u(8),
    borderRadius: u(8),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  option: {
    height: touch(56),
    flexDirection: 'row',
    alignItems: 'center',
    gap: u(12),
    paddingHorizontal: u(12),
    borderRadius: u(4),
  },
  on: { backgroundColor: Colors.blueTint },
})
