import { useState } from 'react'
import { isTablet } from '../../common/theme'
import { showToast } from '../../platform/toast'
import { useAppDispatch, useAppSelector } from '../../store'
import { addNote } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { selectShowsItemCode, shownName } from '../../store/selectors/dishNames'
import { Button, Choice, Field, Grid, Popup, Section, useString } from '../../ui'
import { selectCartLines } from '../cart/cartContents'
import { toggled } from '../toggled'
import { addSelectedItemId, allLines, distinctionOf, noteOf } from './instructions'

/** Puts a cooking instruction, of the restaurant's usual ones or typed, on the lines that staff tick. */
export function AddInstructionsPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const lines = useAppSelector(selectCartLines)
  const showsCode = useAppSelector(selectShowsItemCode)
  const quickNotes = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.quick_notes) ?? []
  const [chosenNotes, setChosenNotes] = useState<string[]>([])
  const [chosenLines, setChosenLines] = useState<string[]>([])
  const [customNote, setCustomNote] = useState('')

  const exitHandler = () => dispatch(setPopupVisible('addInstructionsVisible', false))
  const addInstructions = () => {
    const note = noteOf(chosenNotes, customNote)
    if (!chosenLines.length) return showToast(string('selectItem'))
    if (!note) return showToast(string(quickNotes.length ? 'selectCommonRequestOrCustomNote' : 'addCustomNote'))
    addNote(dispatch, { lines: lines.filter(({ cart_item_id }) => chosenLines.includes(cart_item_id!)), note })
    exitHandler()
  }

  const addSelectedNote = (note: string) => setChosenNotes((before) => toggled(before, note))
  const renderQuickNote = (note: string, position: number) => (
    <Choice
      key={position}
      mark="checkbox"
      title={note}
      chosen={chosenNotes.includes(note)}
      onPress={() => addSelectedNote(note)}
    />
  )
  const lineIds = lines.map((line) => line.cart_item_id!)
  const renderCartItems = (id: string, title: string, distinction?: string) => (
    <Choice
      key={id}
      mark="checkbox"
      title={title}
      note={distinction}
      chosen={chosenLines.includes(id)}
      onPress={() => setChosenLines((before) => addSelectedItemId(before, id, lineIds))}
    />
  )
  return (
    <Popup
      title={string('addInstructions')}
      onClose={exitHandler}
      width={778}
      footer={<Button main grow title={string('addInstructionToOrder')} onPress={addInstructions} />}
    >
      {quickNotes.length > 0 && (
        <Section title={string('chooseFromCommonRequest')}>
          <Grid columns={columns}>{quickNotes.map(({ note }) => note ?? '').map(renderQuickNote)}</Grid>
        </Section>
      )}
      <Section title={string('selectItems')}>
        <Grid columns={columns}>
          {renderCartItems(allLines, string('all'))}
          {lines.map((line) =>
            renderCartItems(line.cart_item_id!, shownName(line, showsCode), distinctionOf(line, lines)),
          )}
        </Grid>
      </Section>
      <Section title={string('customNote')}>
        <Field
          multiline
          blurOnSubmit
          enterKeyHint="done"
          placeholder={string('cookingInstructions')}
          value={customNote}
          onChangeText={setCustomNote}
        />
      </Section>
    </Popup>
  )
}

const columns = isTablet ? 3 : 2
