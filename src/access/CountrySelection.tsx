/*
 * Lets staff choose a country and a language in two radio groups, and applies both only when they
 * press the update button. Until then the choice lives in the screen's own state, which starts
 * from the store's `user`. `update` then carries it on in a fixed order: device storage, texts,
 * store, and last the closing of the screen. Leaving by the header drops the choice.
 */
import { useState } from 'react'
import { Image, ScrollView, StatusBar, StyleSheet, View } from 'react-native'
import { failureText, JITSU_EVENTS, jitsuEvent } from '../analytics'
import { Colors, font, h, m, Styles, v } from '../common/theme'
import { setLanguage as setTexts } from '../i18n'
import type { ScreenProps } from '../platform/navigation'
import { reportFailure } from '../platform/reportFailure'
import { closeScreen, saveCountryLng, useActions, useAppSelector, type CountryLng } from '../store'
import { CustomButton, Header, MyAppText, Touchable, useString } from '../ui'
import indonesianFlag from './pictures/indonesia.svg'
import malaysianFlag from './pictures/malaysia.svg'

/** Where the restaurant is and which language its staff read. Malaysian restaurants work in English. */
export function CountrySelection({ componentId }: ScreenProps) {
  const string = useString()
  const { setCountry, setLanguage } = useActions()
  // The casts only tell the compiler that these are values a `CountryLng` allows; nothing checks
  // it at run time.
  const current = useAppSelector(({ user }) => user.country) as CountryLng['country']
  const currentLanguage = useAppSelector(({ user }) => user.language) as CountryLng['language']
  // The store's values count only for the first render. A later change there doesn't move a choice
  // that is being made.
  const [country, chooseCountry] = useState(current)
  const [language, chooseLanguage] = useState(currentLanguage)

  const update = async () => {
    // With nothing changed, the button just closes the screen, without a write to storage.
    if (country !== current || language !== currentLanguage) {
      try {
        // Storage comes first, because it can fail. The early return then leaves texts and store
        // as they were and the screen open, so the running app never shows a choice that the next
        // start wouldn't know, and staff can press the button again.
        await saveCountryLng({ country, language })
      } catch (error) {
        reportFailure('The chosen country was not stored', error)
        jitsuEvent(JITSU_EVENTS.ASYNCSTORAGE_ERROR, { location: 'CountrySelection', error: failureText(error) })
        return
      }
      // `setTexts` is the `setLanguage` of i18n, while the `setLanguage` below is the store's
      // action. Both must get the same language, or the texts and the store would disagree.
      setTexts(language)
      setCountry(country)
      setLanguage(language)
    }
    closeScreen(componentId)
  }

  return (
    <View style={Styles.containerWhiteBg}>
      <StatusBar backgroundColor={Colors.white} barStyle="dark-content" />
      <Header componentId={componentId} eventName={JITSU_EVENTS.BACK_TO_LOGIN} title={string('countryAndLanguage')} />
      <ScrollView contentContainerStyle={styles.middle}>
        <View style={styles.column}>
          <MyAppText role="heading" style={styles.heading}>
            {string('country')}
          </MyAppText>
          <View role="radiogroup" aria-label={string('country')} style={styles.row}>
            <CountryLanguageButton
              title={string('malaysia')}
              isActive={country === 'MY'}
              imageSource={malaysianFlag}
              onPress={() => {
                // The button for Bahasa is there only for Indonesia, so the language has to change
                // along with the country. From ID with "id", this press gives MY with "en";
                // without the second call "id" would stay chosen with no button to show it. Going
                // back to ID keeps "en".
                chooseCountry('MY')
                chooseLanguage('en')
              }}
            />
            <CountryLanguageButton
              title={string('indonesia')}
              isActive={country === 'ID'}
              imageSource={indonesianFlag}
              onPress={() => chooseCountry('ID')}
            />
          </View>
          <MyAppText role="heading" style={styles.heading}>
            {string('language')}
          </MyAppText>
          <View role="radiogroup" aria-label={string('language')} style={styles.row}>
            <CountryLanguageButton
              title={string('english')}
              isActive={language === 'en'}
              onPress={() => chooseLanguage('en')}
            />
            {country === 'ID' && (
              <CountryLanguageButton
                title={string('bahasa')}
                isActive={language === 'id'}
                onPress={() => chooseLanguage('id')}
              />
            )}
          </View>
          <CustomButton title={string('update')} width={480} height={48} onPress={update} otherStyles={styles.update} />
        </View>
      </ScrollView>
    </View>
  )
}

interface CountryLanguageButtonProps {
  title: string
  /**
   * Also switches the button off: pressing the chosen one again would change nothing.
   */
  isActive: boolean
  /** A flag at the right. */
  imageSource?: string
  onPress(): void
}

/**
 * One choice of a radio group. It holds no state: the parent compares its own value with this
 * choice and passes `isActive`, which sets the look as well as what a screen reader is told.
 */
function CountryLanguageButton({ title, isActive, imageSource, onPress }: CountryLanguageButtonProps) {
  return (
    <Touchable
      role="radio"
      aria-checked={isActive}
      disabled={isActive}
      onPress={onPress}
      style={[styles.choice, isActive && styles.chosen]}
    >
      <View style={[styles.marker, isActive && styles.chosen]}>{isActive && <View style={styles.dot} />}</View>
      <MyAppText style={[styles.title, isActive ? font.medium : font.regular, isActive && styles.chosenTitle]}>
        {title}
      </MyAppText>
      {imageSource && <Image source={{ uri: imageSource }} style={styles.flag} />}
    </Touchable>
  )
}

/**
 * `chosen` sets nothing but a border colour and is laid over both `choice` and `marker`, so it has
 * to come after them in a style array. Marker and dot are round because each radius is half the
 * size: 9 of 18, and 5 of 10.
 */
const styles = StyleSheet.create({
  middle: { alignItems: 'center', padding: h(16), paddingTop: v(24) },
  column: { width: h(480), maxWidth: '100%' },
  heading: { marginTop: v(24), marginBottom: v(12), fontSize: m(18) },
  row: { flexDirection: 'row', gap: h(20) },
  choice: {
    width: h(200),
    height: v(48),
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: h(12),
    borderWidth: m(1),
    borderRadius: m(6),
    borderColor: Colors.textInputBorderColor,
  },
  chosen: { borderColor: Colors.primaryBlue },
  marker: {
    width: m(18),
    height: m(18),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: m(1.5),
    borderRadius: m(9),
    borderColor: Colors.unSelectTextColor,
  },
  dot: { width: m(10), height: m(10), borderRadius: m(5), backgroundColor: Colors.primaryBlue },
  title: { flex: 1, marginLeft: h(10), color: Colors.unSelectTextColor },
  chosenTitle: { color: Colors.textColor },
  flag: { width: m(27), height: m(18), borderWidth: 1, borderRadius: m(2), borderColor: Colors.borderColor },
  update: { marginTop: v(32) },
})
