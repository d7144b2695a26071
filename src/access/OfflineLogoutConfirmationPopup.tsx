import { StyleSheet, View } from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { CloseCross, CustomButton, Icon, MyAppText, PopupContainer, PopupHeading, useString } from '../ui'

/** Asks before the device logs out, and warns when it is offline. */
export function OfflineLogoutConfirmationPopup() {
  const isOpen = useAppSelector(({ user }) => user.offlineLogoutConfirmationPopupVisible)
  const dispatch = useAppDispatch()
  const close = () => dispatch({ type: ActionTypes.SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE, payload: false })
  return (
    <PopupContainer isOpen={isOpen} onRequestClose={close}>
      <Question close={close} logOut={() => dispatch({ type: ActionTypes.LOGOUT })} />
    </PopupContainer>
  )
}

function Question({ close, logOut }: { close(): void; logOut(): void }) {
  const string = useString()
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  return (
    <View style={styles.card}>
      <View style={styles.band}>
        <Icon name="logout" size={m(56)} color={Colors.danger} />
        <CloseCross onPress={close} />
      </View>
      <PopupHeading style={styles.heading}>{string('logout')}</PopupHeading>
      <MyAppText style={styles.text}>{string(isOnline ? 'areYouSure' : 'offlineLogoutSubHeading')}</MyAppText>
      <View style={styles.buttons}>
        <CustomButton
          outline
          width={222}
          height={48}
          title={string('continueLoggingOut')}
          onPress={logOut}
          otherStyles={styles.button}
        />
        <CustomButton width={222} height={48} title={string('goBack')} onPress={close} otherStyles={styles.button} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  card: { width: h(500), maxWidth: '94%', overflow: 'hidden', borderRadius: m(16), backgroundColor: Colors.white },
  band: { height: v(120), alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.dangerLight },
  heading: { marginTop: v(20), fontSize: m(28) },
  text: { marginHorizontal: h(24), marginTop: v(8), textAlign: 'center' },
  buttons: { flexDirection: 'row', justifyContent: 'center', gap: h(16), padding: h(20) },
  button: { flexShrink: 1 },
})
