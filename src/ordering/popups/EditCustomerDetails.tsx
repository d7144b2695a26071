import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { phoneDigits, withPlus } from '../../common/phoneNumber'
import { isTablet, touch, u } from '../../common/theme'
import type { Customer } from '../../store/commands'
import { Button, Field, Popup, Section, useString } from '../../ui'

interface EditCustomerDetailsProps {
  customer: Customer
  setCustomer(customer: Customer): void
  onClose(): void
  /** An order is being created and waits for the answer; `createOrderHandler` then goes on with it. */
  isOrderFlow: boolean
  createOrderHandler(): void
}

/** Asks for the customer's phone and name; neither is an answer too. */
export function EditCustomerDetails(props: EditCustomerDetailsProps) {
  const { customer, setCustomer, onClose, isOrderFlow, createOrderHandler } = props
  const string = useString()
  const [typed, setTyped] = useState(customer)
  const isGiven = Boolean(typed.phone || typed.name)
  const saveHandler = () => {
    const dialCode = withPlus(typed.dialCode)
    setCustomer({ ...typed, dialCode, phone: phoneDigits(dialCode, typed.phone) })
    onClose()
    if (isOrderFlow) createOrderHandler()
  }
  const field = (name: keyof Customer) => ({
    value: typed[name],
    onChangeText: (text: string) => setTyped({ ...typed, [name]: text }),
    style: styles.field,
  })
  return (
    <Popup
      title={string('enterUserDetails')}
      onClose={onClose}
      width={778}
      footer={
        <Button
          main
          grow
          kind={isGiven ? 'primary' : 'outline'}
          title={string(isGiven ? 'save' : 'skip')}
          onPress={saveHandler}
        />
      }
    >
      <Section title={string('enterYourMobileNumberToSearch').trim()}>
        <View style={styles.fields}>
          <View style={styles.dialCode}>
            <Field {...field('dialCode')} typedAnew label={string('dialCode')} inputMode="tel" control={<></>} />
          </View>
          <View style={styles.wide}>
            <Field
              {...field('phone')}
              autoFocus
              label={string('customerMobileNumber')}
              placeholder={string('enterPrimaryPhone')}
              inputMode="tel"
            />
          </View>
          <View style={styles.wide}>
            <Field
              {...field('name')}
              label={string('customerName')}
              placeholder={string('enterName')}
              enterKeyHint="done"
              onSubmitEditing={saveHandler}
            />
          </View>
        </View>
      </Section>
    </Popup>
  )
}

const styles = StyleSheet.create({
  fields: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'flex-end',
    gap: u(12),
    paddingVertical: isTablet ? u(8) : 0,
  },
  dialCode: { width: u(90) },
  wide: { flexGrow: 1, flexBasis: u(200) },
  field: { height: touch(56) },
})
