/*
 * Lays out the app's widgets in titled sections, each widget in several variants side by side.
 * `Gallery` stacks the sections in one scrolling list, and each section keeps the state that its
 * own samples need. `componentId` goes only to the sections with a button that pushes the second
 * screen. The language switch changes the texts of the whole gallery, since the sections look
 * their texts up through `useString`.
 */
import { useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import {
  Capsule,
  CustomButton,
  CustomInput,
  CustomToast,
  DiscountHeading,
  Header,
  IconButton,
  InputWithLabel,
  Loader,
  MyAppText,
  NoInternetBannerUI,
  NoItemsFound,
  NoteAlert,
  PopupContainer,
  PopupHeader,
  TextParser,
  useString,
  WarningBanner,
} from '..'
import { Colors, font, h, m, v } from '../../common/theme'
import { setLanguage } from '../../i18n'
import { navigation, type ScreenProps } from '../../platform/navigation'
import { ActionTypes, useAppDispatch, useAppSelector } from '../../store'
import { Controls } from './Controls'

/** Every widget in every form, to look at and to try. */
export function Gallery({ componentId }: ScreenProps) {
  // The offline banner and the language switch stand outside the `ScrollView`, so they stay in
  // view while the sections scroll.
  return (
    <View style={styles.screen}>
      <NoInternetBannerUI />
      <LanguageSwitch />
      <ScrollView contentContainerStyle={styles.sections}>
        <Section title="Controls">
          <Controls />
        </Section>
        <Buttons componentId={componentId} />
        <Fields />
        <Popups componentId={componentId} />
        <Notices />
      </ScrollView>
    </View>
  )
}

function LanguageSwitch() {
  const dispatch = useAppDispatch()
  // The language to change to, not the current one: "en" gives "id", and anything else gives "en".
  const language = useAppSelector(({ user }) => user.language) === 'en' ? 'id' : 'en'
  const change = () => {
    // Both calls are needed: the first changes the language that `useString` follows, the second
    // the one in the store, from which this switch works out its next target. The texts go first,
    // so that whatever the store redraws already finds the new language.
    setLanguage(language)
    dispatch({ type: ActionTypes.APP_LANG, language })
  }
  return <CustomButton type="danger" link title="English / Bahasa" onPress={change} />
}

/**
 * The screen that `push` opens. It gets its own `componentId` from the navigation and hands it to
 * the header.
 */
export function PushedScreen({ componentId }: ScreenProps) {
  const string = useString()
  return (
    <View style={styles.screen}>
      <Header componentId={componentId} title={string('countryAndLanguage')} eventName="GALLERY" />
    </View>
  )
}

/**
 * The title is also the `testID`, so two sections with the same title couldn't be told apart by
 * it. The children lie in a row that wraps, each as wide as it makes itself.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View testID={title} style={styles.section}>
      <MyAppText style={[styles.title, font.bold]}>{title}</MyAppText>
      <View style={styles.forms}>{children}</View>
    </View>
  )
}

/**
 * The name has to be registered with the navigation before the first press; main.tsx does so at
 * the start.
 */
const push = (componentId: string) => navigation.push(componentId, { name: 'Pushed', id: 'pushed' })

/**
 * Only the first button does something when pressed: it pushes the second screen. It is also the
 * one that names no type, title or width and so shows the defaults. The others are there for their
 * looks, with texts of differing length in the chosen language.
 */
function Buttons({ componentId }: ScreenProps) {
  const string = useString()
  return (
    <Section title="Buttons">
      <CustomButton onPress={() => push(componentId)} />
      <CustomButton type="secondary" width={200} title={string('accept')} />
      <CustomButton type="grey" width={200} title={string('others')} />
      <CustomButton type="danger" width={200} title={string('delete')} icon="delete" />
      {(['primary', 'secondary', 'grey', 'danger'] as const).map((type) => (
        <CustomButton key={type} type={type} outline width={200} title={string('printBill')} />
      ))}
      <CustomButton width={200} isLoading title={string('pay')} />
      <CustomButton width={200} isLoading outline disabled title={string('pay')} />
      <CustomButton width={200} disabled title={string('pay')} />
      <CustomButton type="danger" link title={string('cancelPayment')} />
      <CustomButton width={160} height={48} title={string('goBackToOrderDashboard')} />
      <IconButton icon="clear" title={string('voidDish')} />
      <IconButton icon="clear" title={string('printBill')} primary />
      <IconButton icon="clear" title={string('splitBill')} disabled />
      <IconButton icon="clear" title={string('addInstructions')} width={150} height={72} />
    </Section>
  )
}

function Fields() {
  const string = useString()
  // Shared by the six inputs that spread `common`, so typing in one of them shows the same text in
  // the others, with their error, loading and locked looks.
  const [text, setText] = useState('Nasi Lemak')
  // Shared by the two amount fields, with and without an error. The disabled "Rp" field has a
  // fixed empty value and doesn't show it.
  const [amount, setAmount] = useState('12.50')
  // Spread first in each input, so that a prop written after it would win over the common one.
  const common = { value: text, onChangeText: setText, placeholder: string('enterHere') }
  return (
    <Section title="Fields">
      <CustomInput {...common} label={string('newOpenItemName')} />
      <CustomInput {...common} label={string('ipAddress')} sublabel={string('ipAddressSublabel')} icon="warning" />
      <CustomInput {...common} error={string('ipAddressError')} />
      <CustomInput {...common} error={string('invalidPin')} hideWarningImg width={200} showRedClearIcon />
      <CustomInput {...common} loading width={200} />
      <CustomInput {...common} editable={false} width={200} />
      <CustomInput placeholder={string('emailPlaceholder')} keyboardType="email-address" width={300} />
      <CustomInput value="1500.00" disabled label={string('amount')} width={300} />
      <InputWithLabel
        label={string('enterOpeningAmount', { currency: 'RM' })}
        sideLabel="RM"
        inputWidth={200}
        value={amount}
        updateText={setAmount}
      />
      <InputWithLabel
        sideLabel="RM"
        inputWidth={200}
        value={amount}
        updateText={setAmount}
        error={string('enterValidAmount')}
      />
      <InputWithLabel sideLabel="Rp" inputWidth={200} value="" updateText={setAmount} disabled />
      <WarningBanner heading={string('invalidLoginDetails')} subHeading={string('invalidLoginDetailsDescription')} />
    </Section>
  )
}

/**
 * Shows a popup in the centre, a second one nested in it, and one at the right edge. All three
 * stay among the children the whole time, and `isOpen` alone says which of them is to be seen.
 */
function Popups({ componentId }: ScreenProps) {
  const string = useString()
  // Named after the position of the popup, null for none. A single value keeps the two outer
  // popups from being open at once.
  const [open, setOpen] = useState<'center' | 'flex-end' | null>(null)
  // A flag of its own, because the inner popup opens over the centre one, which has to stay open
  // beneath it: "center" remains in `open` meanwhile.
  const [isInnerOpen, setIsInnerOpen] = useState(false)
  // Kept here and not inside the popup, so a typed name is still there when the popup is closed
  // and opened again.
  const [name, setName] = useState('')
  const close = () => setOpen(null)
  // Fills the place of `counter_name` in the text with "Bar".
  const counter = string('closingCashierForBillingCounter', { counter_name: 'Bar' })
  return (
    <Section title="Popups">
      <CustomButton width={200} title="Centre" onPress={() => setOpen('center')} />
      <CustomButton width={200} title="Right edge" onPress={() => setOpen('flex-end')} />
      <PopupContainer isOpen={open === 'center'}>
        <View style={styles.card}>
          <PopupHeader
            title={string('closeCashier')}
            subHeading={string('selectFloatMoneyAmt')}
            billCounterSubHeading={counter}
            onPress={close}
          />
          <DiscountHeading heading={string('selectReason').toUpperCase()} />
          <View style={styles.cardBody}>
            <CustomInput value={name} onChangeText={setName} placeholder={string('enterStaffName')} />
            <CustomButton title={string('continue')} onPress={() => setIsInnerOpen(true)} />
            <CustomButton title={string('lockScreen')} outline onPress={() => push(componentId)} />
          </View>
        </View>
        <PopupContainer isOpen={isInnerOpen}>
          <View style={styles.smallCard}>
            <PopupHeader title={string('areYouSure')} showBorderBottom={false} onPress={() => setIsInnerOpen(false)} />
            <CustomButton width={200} title={string('goBack')} onPress={() => setIsInnerOpen(false)} />
          </View>
        </PopupContainer>
      </PopupContainer>
      <PopupContainer isOpen={open === 'flex-end'} position="flex-end" isSafeAreaViewApplied>
        <View style={styles.sideCard}>
          <PopupHeader
            title={string('openCashier')}
            showSecondTitle
            secondTitle={string('cashFloatCount')}
            onPress={close}
          />
        </View>
      </PopupContainer>
    </Section>
  )
}

/**
 * Shows the remarks and empty states. Only the toast changes here; the capsules, notes and
 * placeholders are fixed samples that follow nothing but the language.
 */
function Notices() {
  const string = useString()
  // Counts the presses and goes to the toast as `click`. A press while the toast is still visible
  // changes nothing in `isToastVisible`, so this number is what tells one press from the next.
  const [toasts, setToasts] = useState(0)
  // The toast gets the setter along with the value, so it can put itself away without a handler
  // here.
  const [isToastVisible, setIsToastVisible] = useState(false)
  const showToast = () => {
    setToasts(toasts + 1)
    setIsToastVisible(true)
  }
  // Goes to the first note only, the one that allows editing; its remove handler does nothing, so
  // the sample stays in place.
  const item = { cart_item_id: '1' }
  // Used by both notes, so that the form with a title and editing can be compared with the bare
  // one on the same text.
  const note = 'Less spicy, no peanuts, sambal on the side, and a second spoon for the child, please'
  return (
    <Section title="Notices">
      <Capsule title={string('prepared')} />
      <Capsule type="danger" title={string('actionRequired')} sideIcon="alert" />
      <Capsule type="warning" title={string('preparing')} />
      <Capsule type="disabled" title={string('served')} />
      <Capsule type="icon" icon="emptyList" title={string('paid')} />
      <Capsule type="new_item" title={string('newItem')} sideIcon="alert" />
      <View style={styles.wide}>
        <NoteAlert title={string('notes')} desc={note} item={item} isEditAllow removeInstructionCartItem={() => {}} />
        <NoteAlert desc={note} />
        <TextParser text={string('cashInForBillingCounter', { counter_name: 'Main Bar' })} />
      </View>
      <View style={styles.box}>
        <NoItemsFound title={string('orderNotFound')} subTitle={string('orderNotFoundSubLabel')} />
      </View>
      <View style={styles.box}>
        <NoItemsFound title={string('noItemsInCart')} />
        <Loader showLoader />
      </View>
      <View style={styles.box}>
        <CustomButton width={200} title="Toast" onPress={showToast} />
        <CustomToast
          visible={isToastVisible}
          setVisible={setIsToastVisible}
          click={toasts}
          title={string('somethingWentWrong')}
        />
      </View>
    </Section>
  )
}

/**
 * `forms` aligns its children to the top and doesn't stretch them, so an item is only as tall as
 * its content. `box` therefore sets a height of its own, to give the empty states, the loader and
 * the toast a bounded area.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.white },
  sections: { padding: h(24), gap: v(32) },
  section: { gap: v(16) },
  title: { fontSize: m(24) },
  forms: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', gap: h(16) },
  card: { width: h(560), overflow: 'hidden', borderRadius: h(8), backgroundColor: Colors.white },
  cardBody: { alignItems: 'center', gap: v(16), padding: h(24) },
  smallCard: { width: h(440), alignItems: 'center', gap: v(16), padding: h(16), backgroundColor: Colors.white },
  sideCard: { width: h(560), height: '100%', backgroundColor: Colors.white },
  wide: { width: h(520), maxWidth: '100%', gap: v(12) },
  box: { width: h(360), height: v(340), borderWidth: 1, borderColor: Colors.borderColor },
})
