/*
 * Takes an e-mail address and a password, sends them to the server through `logIn`, and shows what
 * went wrong. `problem` ties the parts together: `submit` sets it, the banner and both fields show
 * it, and any edit clears it. On mounting, the screen also starts services that the app needs from
 * here on, among them the network watch, whose findings go to the store and come back as
 * `isOnline`.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Image, ImageBackground, StatusBar, StyleSheet, View, type TextInput } from 'react-native'
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { startReporting, startScreenViews } from '../analytics/reporting'
import { Colors, font, h, m, v } from '../common/theme'
import { languageFor, type Language, type TextKey } from '../i18n'
import { appStore } from '../platform/appStore'
import { device } from '../platform/device'
import { serverAnswers, watchNetwork } from '../platform/network'
import { reportFailure } from '../platform/reportFailure'
import { openScreen, useActions, useAppSelector, type CountryLng } from '../store'
import { CustomButton, CustomInput, Icon, MyAppText, Touchable, useString, WarningBanner } from '../ui'
import { EmailInput } from './EmailInput'
import { KeyboardForm, useFormScroll } from './KeyboardForm'
import { logIn, type LoginProblem, type LoginRequest } from './logIn'
import brand from './pictures/brand.svg'
import dinnerTables from './pictures/dinnerTables.svg'

interface LoginScreenProps {
  /**
   * When given, it is written to the store as the screen mounts; otherwise the store keeps its
   * values.
   */
  countryLng?: CountryLng
}

/** Signs the device in as a restaurant's, with e-mail and password. */
export function LoginScreen({ countryLng }: LoginScreenProps) {
  const string = useString()
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const { login } = useActions()
  const [email, setEmail] = useState('')
  const [password, setPassword] = useState('')
  const [isPasswordShown, setPasswordShown] = useState(false)
  // Null means no problem. Otherwise it is a key of `banners`, or an object that carries a text of
  // its own.
  const [problem, setProblem] = useState<LoginProblem>(null)
  const [isLoading, setLoading] = useState(false)
  const passwordField = useRef<TextInput>(null)
  // `firstField` belongs to the e-mail input, but both fields call `showForm`. Focusing the
  // password therefore scrolls by the e-mail field too, and the view stays the same between the
  // two.
  const { scroll, firstField, showForm } = useFormScroll(210)
  useServices(countryLng)

  const isComplete = email !== '' && password !== ''
  // Only wrong credentials mark the fields, and they mark both, as the answer doesn't tell which
  // one is wrong. Other problems show in the banner alone.
  const fieldError = problem === 'invalidCredentials' ? problem : null
  // Wraps a setter so that typing also clears the problem: the first key after a refused log-in
  // takes away the banner and the marks.
  const edit = (setText: (text: string) => void) => (text: string) => {
    setText(text)
    setProblem(null)
  }

  const submit = async () => {
    // The button is disabled in these cases, but the password field's return key calls `submit` as
    // well, so the check is needed here.
    if (!isComplete || isLoading) return
    setLoading(true)
    // An offline status is not taken at its word. Online, the request goes out at once; offline,
    // the server is asked first, and only if it doesn't answell does the banner say that there is
    // no internet. `send` gives null when all went well, which clears the problem.
    setProblem(isOnline || (await serverAnswers()) ? await send() : 'noInternet')
    setLoading(false)
  }

  // The request is typed without the password, because the analytics event gets this same object.
  // The password joins only in the copy that goes to `logIn`. Spaces around the e-mail are cut off
  // here and stay in the field, while the password goes out exactly as typed.
  const send = () => {
    const request: Omit<LoginRequest, 'password'> = {
      login_email: email.trim(),
      role: 'rest_admin',
      app_version: device.appVersion,
      device_type: device.platform,
      device_id: device.model,
    }
    jitsuEvent(JITSU_EVENTS.LOGIN_REQUEST_DATA, request)
    return logIn({ ...request, password }, login)
  }

  return (
    <ImageBackground source={{ uri: dinnerTables }} style={styles.page}>
      <StatusBar translucent backgroundColor={Colors.transparent} barStyle="light-content" />
      <KeyboardForm scroll={scroll} style={styles.middle}>
        <View style={styles.card}>
          <View style={styles.head}>
            <Logo />
            <ProblemBanner problem={problem} />
          </View>
          <EmailInput
            ref={firstField}
            value={email}
            onChangeText={edit(setEmail)}
            onFocus={showForm}
            onSubmitEditing={() => passwordField.current?.focus()}
            error={fieldError}
            hideWarning
          />
          <CustomInput
            ref={passwordField}
            label={string('password')}
            placeholder={string('passwordPlaceholder')}
            value={password}
            onChangeText={edit(setPassword)}
            onFocus={showForm}
            onSubmitEditing={submit}
            submitBehavior="submit"
            secureTextEntry={!isPasswordShown}
            autoComplete="current-password"
            returnKeyType="done"
            returnKeyLabel={string('keyLabelDone')}
            error={fieldError}
            hideWarning
            control={<EyeToggle isOpen={isPasswordShown} onPress={() => setPasswordShown(!isPasswordShown)} />}
          />
          <CustomButton
            title={string('login')}
            disabled={!isComplete || isLoading}
            isLoading={isLoading}
            onPress={submit}
            otherStyles={styles.button}
          />
          <CountryLink />
        </View>
      </KeyboardForm>
      <Footer />
    </ImageBackground>
  )
}

/** What runs from the first log-in screen on, and the network watch that ends with it. */
function useServices(countryLng: CountryLng | undefined): void {
  const { checkInternet, setLanguage, setCountry } = useActions()
  // An effect event reads the current props and actions without being a dependency, so the effect
  // can have an empty list and start everything once per mount.
  const start = useEffectEvent(() => {
    const stop = watchNetwork(({ isConnected, isInternetReachable }) =>
      checkInternet(isConnected && isInternetReachable),
    )
    // Not awaited: a failure is reported, and the log-in goes on without it.
    appStore.installRelease().catch((error: unknown) => reportFailure('LoginScreen: release', error))
    startReporting()
    startScreenViews()
    if (countryLng) {
      setLanguage(countryLng.language)
      setCountry(countryLng.country)
    }
    // Becomes the effect's cleanup, so the arrow in `useEffect` has to return it. Otherwise the
    // watch would outlive the screen.
    return stop
  })
  useEffect(() => start(), [])
}

/**
 * The texts are keys, not words. `as const` keeps them literal, so that `string` accepts them. A
 * new problem that is a plain string needs an entry here.
 */
const banners = {
  invalidCredentials: { heading: 'invalidLoginDetails', subHeading: 'invalidLoginDetailsDescription' },
  noInternet: { heading: 'noInternetConnection', subHeading: 'checkInternetMsg' },
} as const

function ProblemBanner({ problem }: { problem: LoginProblem }) {
  const string = useString()
  if (!problem) return null
  // This case has to come before the lookup, as an object is no key of `banners`. Its text is
  // shown as it is, without a translation key.
  if (typeof problem === 'object') return <WarningBanner heading={problem.tooManyTries} />
  const { heading, subHeading } = banners[problem]
  return <WarningBanner heading={string(heading)} subHeading={string(subHeading)} />
}

function Logo() {
  return (
    <View style={styles.logo}>
      <Image source={{ uri: brand }} style={styles.mark} />
      <MyAppText role="heading" style={[styles.name, font.bold]}>
        CorvanaPartner
      </MyAppText>
    </View>
  )
}

/**
 * The label stays the same in both states, and `aria-pressed` tells which one holds. The icon
 * shows the present state, not what a press would do.
 */
function EyeToggle({ isOpen, onPress }: { isOpen: boolean; onPress(): void }) {
  const string = useString()
  return (
    <Touchable aria-label={string('showPassword')} aria-pressed={isOpen} onPress={onPress} style={styles.eye}>
      <Icon name={isOpen ? 'shown' : 'hidden'} size={h(22)} color={Colors.unSelectTextColor} />
    </Touchable>
  )
}

/**
 * `satisfies` makes the compiler ask for a name here as soon as `Language` gets another member.
 */
const languageNames = { en: 'english', id: 'bahasa' } as const satisfies Record<Language, TextKey>

function CountryLink() {
  const string = useString()
  // Any country but ID reads as Malaysia, also one that isn't set.
  const country = useAppSelector(({ user }) => (user.country === 'ID' ? 'indonesia' : 'malaysia'))
  const language = useAppSelector(({ user }) => languageNames[languageFor(user.language)])
  const open = () => openScreen('CountrySelectionScreen')
  return (
    <Touchable onPress={open} style={styles.link}>
      <Icon name="globe" size={h(20)} />
      <MyAppText style={styles.linkText}>
        {string('countryAndLanguageColon')}{' '}
        <MyAppText weight="medium" tone="blue" style={styles.linkValue}>
          {string(country)} ({string(language)})
        </MyAppText>
      </MyAppText>
    </Touchable>
  )
}

function Footer() {
  const string = useString()
  return (
    <View style={styles.footer}>
      <Image source={{ uri: brand }} style={styles.brand} />
      <MyAppText style={styles.version}>{string('appVersion', { appVersionVal: device.appVersion })}</MyAppText>
    </View>
  )
}

/**
 * `head` pushes its content to the bottom, but the logo's automatic margins take up the free
 * space. Alone, the logo stands in the middle; with a banner below, it moves up.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: h(16) },
  card: {
    width: h(492),
    maxWidth: '100%',
    alignItems: 'center',
    gap: v(20),
    paddingHorizontal: h(24),
    paddingVertical: v(32),
    borderRadius: m(16),
    backgroundColor: Colors.white,
  },
  // A banner finds its place here, and moves neither field nor button when it comes or goes.
  head: { width: '100%', minHeight: m(88) + v(38), alignItems: 'center', justifyContent: 'flex-end', gap: v(20) },
  logo: { flexDirection: 'row', alignItems: 'center', marginVertical: 'auto' },
  mark: { width: m(48), height: m(48) },
  name: { marginLeft: h(12), fontSize: m(26), color: Colors.black },
  eye: { width: h(48), height: '100%', alignItems: 'center', justifyContent: 'center' },
  button: { marginTop: v(8) },
  link: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center' },
  linkText: { flexShrink: 1, marginLeft: h(8), fontSize: m(15) },
  linkValue: { fontSize: m(15) },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: h(24),
    paddingVertical: v(16),
  },
  brand: { width: m(32), height: m(32) },
  version: { fontSize: m(14), color: Colors.white },
})
