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
import { allLines, noteOf, toggleLine } from './instructions'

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

  const renderQuickNote = (note: string, position: number) => (
    <Choice
      key={position}
      mark="checkbox"
      title={note}
      chosen={chosenNotes.includes(note)}
      onPress={() => setChosenNotes((before) => toggled(before, note))}
    />
  )
  const renderCartItem = (id: string, title: string) => (
    <Choice
      key={id}
      mark="checkbox"
      title={title}
      chosen={chosenLines.includes(id)}
      onPress={() => setChosenLines((before) => toggleLine(before, id, lines.map((line) => line.cart_item_id!)))}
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
          {renderCartItem(allLines, string('all'))}
          {lines.map((line) => renderCartItem(line.cart_item_id!, shownName(line, showsCode)))}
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
