import { StyleSheet, View } from 'react-native'
import { isTablet } from '../common/screen'
import { Colors, h, m } from '../common/theme'
import { useAppDispatch, useAppSelector } from '../store'
import { setPopupVisible } from '../store/popup'
import { PopupContainer, PopupHeader, useString } from '../ui'
import { Otp } from './Otp'

/** Comes up when somebody does what only others may do; one of these can allow it with their PIN. */
export function AuthenticationPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const isOpen = useAppSelector(({ popup }) => popup.authenticationVisible)
  const explanation = string('notAuthorisedMsg')
  const close = () => dispatch(setPopupVisible('authenticationVisible', false))
  return (
    <PopupContainer isOpen={isOpen}>
      <View style={styles.card}>
        <PopupHeader title={string('authenticationNeeded')} onPress={close} />
        <Otp
          checkManagerRoleAndPermissionsAccess
          heading={string('pin4')}
          // The text's own line break is made for the width of a tablet.
          subHeading={isTablet ? explanation : explanation.replace(/\s*\n\s*/, ' ')}
          onSuccessHandler={close}
        />
      </View>
    </PopupContainer>
  )
}

const styles = StyleSheet.create({
  card: { width: h(669), maxWidth: '94%', overflow: 'hidden', borderRadius: m(12), backgroundColor: Colors.white },
})
