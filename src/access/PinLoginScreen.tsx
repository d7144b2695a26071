import { useRef, useState } from 'react'
import { StyleSheet, View, type TextInput } from 'react-native'
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { emailValidation } from '../common/fieldMessages'
import { h, Styles, v } from '../common/theme'
import { apisRequest } from '../net'
import type { ScreenProps } from '../platform/navigation'
import { serverAnswers } from '../platform/network'
import { showOptionsAlert } from '../platform/showOptionsAlert'
import { showToast } from '../platform/toast'
import { useActions, useAppSelector } from '../store'
import { CustomButton, Header, MyAppText, useString, validator, WarningBox } from '../ui'
import { EmailInput } from './EmailInput'
import { KeyboardForm, useFormScroll } from './KeyboardForm'
import { isAccepted, isJudged, isLockedOut, startSession, type LoginReply, type PinLoginRequest } from './logIn'
import { emptyPin, PinBoxes } from './PinBoxes'

/** Signs the device in as `LoginScreen` does, with a PIN in place of the password. */
export function PinLoginScreen({ componentId }: ScreenProps) {
  const string = useString()
  const { netStatus, language } = useAppSelector(({ user }) => user)
  const { login } = useActions()
  const [email, setEmail] = useState('')
  const [emailError, setEmailError] = useState<string | null>(null)
  const [pin, setPin] = useState(emptyPin)
  const [pinError, setPinError] = useState<string | null>(null)
  const isSending = useRef(false)
  const firstBox = useRef<TextInput>(null)
  const { scroll, firstField, showForm } = useFormScroll(280)
  const isReady = !pinError && !emailError && email !== '' && pin.every(Boolean)

  const submit = async () => {
    const entries = pin.map((field) => ({ field, name: string('pin'), rules: 'required', lang: language }))
    const [missing] = validator.validate(entries)
    if (missing) return showOptionsAlert(missing)
    if (isSending.current) return
    isSending.current = true
    if (netStatus || (await serverAnswers())) await logIn()
    else showToast(string('checkInternetAndTryAgain'))
    isSending.current = false
  }

  const logIn = async () => {
    const account = { login_email: email, role: 'rest_admin' } as const
    const request: PinLoginRequest = { ...account, admin_cred: pin.join('') }
    const { status, data } = await apisRequest<LoginReply>(AppConstants.admin_verify, request)
    if (!isJudged(status)) return
    if (isLockedOut(data)) return setPinError(data.message)
    if (!isAccepted(data)) return setPinError(string('invalidPin'))
    jitsuEvent(JITSU_EVENTS.LOGIN_REQUEST_DATA, account)
    if ((await startSession(data, login)) === 'noInternet') showToast(string('checkInternetAndTryAgain'))
  }

  return (
    <View style={Styles.containerWhiteBg}>
      <Header componentId={componentId} eventName={JITSU_EVENTS.BACK_TO_LOGIN} title={string('pinLogin')} />
      <KeyboardForm scroll={scroll} style={styles.middle}>
        <View style={styles.column}>
          <EmailInput
            ref={firstField}
            value={email}
            error={emailError}
            onChangeText={(text) => {
              setEmail(text)
              setPinError(null)
            }}
            onFocus={() => {
              setEmailError(null)
              showForm()
            }}
            onBlur={() => emailValidation(email, setEmailError)}
            onSubmitEditing={() => firstBox.current?.focus()}
          />
          <View>
            <MyAppText style={styles.label}>{string('pin')}</MyAppText>
            <PinBoxes
              ref={firstBox}
              pin={pin}
              look={pinError ? 'wrong' : null}
              onChange={(next) => {
                setPin(next)
                setPinError(null)
              }}
              onDone={submit}
              onFocus={showForm}
            />
            <WarningBox error={pinError} />
          </View>
          <CustomButton title={string('login')} disabled={!isReady} onPress={submit} />
        </View>
      </KeyboardForm>
    </View>
  )
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', padding: h(16), paddingTop: v(48) },
  column: { width: h(420), maxWidth: '100%', gap: v(20) },
  label: { marginBottom: v(10) },
})
