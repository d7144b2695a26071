import { useEffect } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, font, h, m, v } from '../../common/theme'
import { setLanguage } from '../../i18n'
import { reportFailure } from '../../platform/reportFailure'
import {
  ActionTypes,
  readCountryLng,
  saveCountryLng,
  useAppDispatch,
  useAppSelector,
  type CountryLng,
} from '../../store'
import { selectCountry, selectGlobalSettings } from '../../store/selectors/restaurant'
import { Icon, MyAppText, Touchable, useString } from '../../ui'
import { useLogOut } from '../useLogOut'

export function LockFooter() {
  const dispatch = useAppDispatch()
  const countryCode = useAppSelector(selectCountry)
  useEffect(() => {
    void readCountryLng().then((payload) => dispatch({ type: ActionTypes.SET_COUNTRY_AND_LANG, payload }))
  }, [dispatch])
  return (
    <View style={styles.footer}>
      <LogoutButton />
      {countryCode !== 'MY' && <LanguageChoice />}
      <BrandLine />
    </View>
  )
}

function LogoutButton() {
  const string = useString()
  const { isLeaving, hasLeft, logOut } = useLogOut()
  const isBusy = isLeaving || hasLeft
  return (
    <Touchable disabled={isBusy} aria-busy={isBusy} onPress={logOut} style={styles.control}>
      {isBusy ? (
        <ActivityIndicator size={m(22)} color={Colors.redInk} />
      ) : (
        <Icon name="logout" size={m(22)} color={Colors.redInk} />
      )}
      <MyAppText style={styles.logout}>{string('logout')}</MyAppText>
    </Touchable>
  )
}

function LanguageChoice() {
  const string = useString()
  return (
    <View style={styles.languages}>
      <Icon name="language" size={m(22)} />
      <MyAppText>{string('language')}</MyAppText>
      <LanguageButton language="en" title={string('english')} />
      <LanguageButton language="id" title={string('bahasa')} />
    </View>
  )
}

function LanguageButton({ language, title }: { language: CountryLng['language']; title: string }) {
  const dispatch = useAppDispatch()
  const country = useAppSelector(({ user }) => user.country) as CountryLng['country']
  const isCurrent = useAppSelector(({ user }) => user.language) === language
  const choose = () => {
    const countryLng = { country, language }
    saveCountryLng(countryLng).catch((error: unknown) => reportFailure('LockFooter: language', error))
    setLanguage(language)
    dispatch({ type: ActionTypes.SET_COUNTRY_AND_LANG, payload: countryLng })
  }
  return (
    <Touchable disabled={isCurrent} aria-pressed={isCurrent} onPress={choose} style={styles.control}>
      <MyAppText style={[styles.language, !isCurrent && styles.other]}>{title}</MyAppText>
    </Touchable>
  )
}

function BrandLine() {
  const string = useString()
  const partnership = useAppSelector((state) => selectGlobalSettings(state)?.partnership)
  return (
    <View style={styles.brandLine}>
      <MyAppText style={[styles.brand, font.bold]}>
        {partnership === AppConstants.kboost ? 'Boost ' : 'CORVANA '}
      </MyAppText>
      <Icon name="heart" size={m(18)} color={Colors.hint} />
      <MyAppText style={[styles.brand, font.bold]}> {string('you')}</MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: h(24),
    paddingHorizontal: h(24),
    paddingVertical: v(4),
    borderTopWidth: 1,
    borderTopColor: Colors.borderColor,
  },
  control: { flexDirection: 'row', alignItems: 'center' },
  logout: { marginLeft: h(8), color: Colors.redInk },
  languages: { flexDirection: 'row', alignItems: 'center', gap: h(12) },
  language: { textDecorationLine: 'underline' },
  other: { color: Colors.hint },
  brandLine: { flexDirection: 'row', alignItems: 'center' },
  brand: { fontSize: m(15), color: Colors.hint },
})
