import { UserPlus } from 'lucide-react'
import { StyleSheet } from 'react-native'
import { Colors, isTablet, u } from '../../common/theme'
import { string } from '../../i18n'
import { Button, ToolButton } from '../../ui'
import { TitleBar } from '../TitleBar'

interface SplitBillHeaderProps {
  heading: string
  saved: boolean
  /** Missing once there are as many guests as units on the order. */
  addGuestHandler?(): void
  editHandler(): void
  saveHandler(): void
  backHandler(): void
}

export function SplitBillHeader(props: SplitBillHeaderProps) {
  const { heading, saved, addGuestHandler, editHandler, saveHandler, backHandler } = props
  const addGuest = { disabled: !addGuestHandler, onPress: addGuestHandler }
  return (
    <TitleBar title={heading} leave="back" onLeave={backHandler}>
      {saved ? (
        <Button kind="outline" title={string('edit')} style={styles.action} onPress={editHandler} />
      ) : (
        <>
          {isTablet ? (
            <Button kind="outline" title={string('addNewGuest')} {...addGuest} />
          ) : (
            <ToolButton icon={UserPlus} label={string('addNewGuest')} color={Colors.blueInk} {...addGuest} />
          )}
          <Button title={string('save')} style={styles.action} onPress={saveHandler} />
        </>
      )}
    </TitleBar>
  )
}

const styles = StyleSheet.create({
  action: { minWidth: u(isTablet ? 120 : 64) },
})
