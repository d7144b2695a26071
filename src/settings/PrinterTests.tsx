/*
 * Two forms with which staff try out a printer or a cash drawer by its address. Both are the same
 * inner form with other labels and another action: it holds what is typed, completes the address
 * with the usual port and passes it on with the second text. Nothing is stored; the fields live as
 * long as the form.
 */
import { useRef, useState, type ComponentProps } from 'react'
import { StyleSheet, type TextInput } from 'react-native'
import { validateIP } from '../common/fieldMessages'
import { determineConnectionType } from '../common/printerAddress'
import { isTablet, u } from '../common/theme'
import { showOptionsAlert } from '../platform/showOptionsAlert'
import { PrintConfig } from '../print/printConfig'
import { useAppSelector } from '../store'
import { Button, Column, Field, MyAppText, useString, validator } from '../ui'

/**
 * Added to an address that brings no port, and shown above the fields so that staff know which one
 * is used.
 */
const printerPort = 9100

export function TestPrinter() {
  const string = useString()
  return (
    <TestForm
      addressHint={string('ipAddressSublabel')}
      second={{ label: string('printText'), sublabel: string('printTextSublabel'), placeholder: string('enterText') }}
      button={{ kind: 'outline', title: string('testPrinter') }}
      onTest={PrintConfig.IPTesting}
    />
  )
}

/**
 * The second text is the kick code here, and the keyboard's done key opens the drawer just as the
 * button does.
 */
export function TestCashDrawer() {
  const string = useString()
  return (
    <TestForm
      addressHint={string('cashDrawerSublabel')}
      second={{ label: string('drawerKickCode'), placeholder: string('drawerCodePlaceholder'), inputMode: 'numeric' }}
      button={{ title: string('openCashDrawer') }}
      testsOnDone
      onTest={(printerName, dkick_code) => PrintConfig.OpenCashDrawer({ printerName, dkick_code }, false)}
    />
  )
}

/**
 * What differs between the two forms. The form sets value, handlers and ref after spreading the
 * props of the field, and onPress and style after those of the button, so these can't be replaced
 * from outside.
 */
interface TestFormProps {
  addressHint: string
  /** The field below the address. */
  second: ComponentProps<typeof Field>
  button: ComponentProps<typeof Button>
  testsOnDone?: boolean
  onTest(address: string, text: string): Promise<unknown>
}

function TestForm({ addressHint, second, button, testsOnDone, onTest }: TestFormProps) {
  const string = useString()
  const lang = useAppSelector(({ user }) => user.language)
  const [typed, setTyped] = useState('')
  const [isInvalid, setInvalid] = useState(false)
  const [text, setText] = useState('')
  // Lets the next key of the address field move the focus on to the second field.
  const secondField = useRef<TextInput>(null)

  const changeAddress = (address: string) => {
    setTyped(address)
    // A whole address is swapped for a blank before the check, so that its port or its Bluetooth
    // form isn't judged as a bare IP.
    validateIP(isWhole(address.trim()) ? '' : address.trim(), setInvalid)
  }
  const test = () => {
    const [error] = validator.validate([{ field: typed, name: string('ipAddress'), rules: 'required', lang }])
    // Without an address nothing is sent; staff get the message in their language instead.
    if (error) return showOptionsAlert(error)
    const address = typed.trim()
    void onTest(isWhole(address) ? address : `${address}:${printerPort}`, text)
  }

  return (
    <Column gap={24}>
      <MyAppText size={18}>{`${string('portColon').trimEnd()} ${printerPort}`}</MyAppText>
      <Field
        label={string('ipAddress')}
        sublabel={addressHint}
        placeholder={string('ipPlaceholder')}
        inputMode="decimal"
        enterKeyHint="next"
        value={typed}
        error={isInvalid ? string('ipAddressError') : null}
        onChangeText={changeAddress}
        onSubmitEditing={() => secondField.current?.focus()}
        blurOnSubmit={false}
      />
      <Field
        {...second}
        ref={secondField}
        enterKeyHint="done"
        value={text}
        onChangeText={setText}
        onSubmitEditing={testsOnDone ? test : undefined}
      />
      <Button main {...button} onPress={test} style={isTablet && styles.button} />
    </Column>
  )
}

/** A Bluetooth address, or one that brings a port of its own. */
const isWhole = (address: string) => determineConnectionType(address) !== null

const styles = StyleSheet.create({
  button: { alignSelf: 'flex-start', minWidth: u(240) },
})
