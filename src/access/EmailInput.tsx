import type { ComponentProps } from 'react'
import { CustomInput, useString } from '../ui'

/** The first field of a log-in: its return key leads on to the next, and the keyboard stays up. */
export function EmailInput(props: ComponentProps<typeof CustomInput>) {
  const string = useString()
  return (
    <CustomInput
      label={string('emailId')}
      placeholder={string('emailPlaceholder')}
      submitBehavior="submit"
      keyboardType="email-address"
      autoComplete="username"
      returnKeyType="next"
      returnKeyLabel={string('keyLabelNext')}
      {...props}
    />
  )
}
