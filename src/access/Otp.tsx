import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { u } from '../common/theme'
import { useWhileShown } from '../platform/shownScreen'
import { ActionTypes, useAppStore, type RootState } from '../store'
import { Explanation, gutter, MyAppText, useDelay, useString } from '../ui'
import { emptyPin, PinBoxes } from './PinBoxes'
import { getStaffCredentials } from './staffPin'

interface OtpProps {
  heading: string
  subHeading: string
  onSuccessHandler(): void
  /** True: anybody who holds the waiting action's permission will do. Otherwise it takes a manager. */
  checkManagerRoleAndPermissionsAccess?: boolean
}

const shownFor = 200

/** Asks for the PIN of somebody who may allow what the staff member on duty may not. */
export function Otp({ heading, subHeading, onSuccessHandler, checkManagerRoleAndPermissionsAccess }: OtpProps) {
  const string = useString()
  const store = useAppStore()
  const [pin, setPin] = useState(emptyPin)
  const [typed, setTyped] = useState('')
  const [result, setResult] = useState<'right' | 'wrong' | null>(null)
  const byPermission = Boolean(checkManagerRoleAndPermissionsAccess)
  // The device has been left alone: whoever comes back to the popup finds nobody's digits in it.
  useWhileShown(() => () => {
    setPin(emptyPin)
    setTyped('')
    setResult(null)
  })

  const change = (next: string[], box: number, added: string) => {
    // A finger that slips right after the last digit changes nothing.
    if (result === 'right') return
    setPin(next)
    const digits = added ? typed + added : typed.slice(0, -1)
    setTyped(digits)
    if (!added) return setResult(null)
    // A key that was pressed twice shifts all that follows it in the boxes. So the last digits count wherever they stand.
    const pins = [digits.slice(-next.length), next.join('')]
    if (pins.some((one) => mayAllow(store.getState(), one, byPermission))) return setResult('right')
    if (box < next.length - 1) return setResult(null)
    setResult('wrong')
    store.dispatch({ type: ActionTypes.AUTH_FOR_ACTION, payload: false })
  }

  useDelay(result === 'right' ? shownFor : null, () => {
    if (byPermission) store.dispatch({ type: ActionTypes.AUTH_FOR_ACTION, payload: true })
    onSuccessHandler()
  })

  return (
    <View style={styles.pad}>
      <View style={styles.words}>
        <MyAppText center size={24} weight="bold" tone="ink">
          {heading}
        </MyAppText>
        <Explanation text={subHeading} />
      </View>
      <PinBoxes autoFocus pin={pin} onChange={change} look={result} />
      <MyAppText center role="status" size={16} tone={result === 'right' ? 'green' : 'red'} style={styles.message}>
        {result && string(result === 'right' ? 'correctPin' : 'wrongPin')}
      </MyAppText>
    </View>
  )
}

function mayAllow({ user, realmReducer, dashboard }: RootState, pin: string, byPermission: boolean): boolean {
  const staff = getStaffCredentials(
    realmReducer.restaurantUserList,
    user.loggedInHQ_ID,
    user.loggedInUser_Details,
    pin,
    realmReducer.rolePermissionList,
    !byPermission,
  )
  return staff !== null && (!byPermission || staff.permissions.includes(dashboard.actionAfterAuth))
}

const styles = StyleSheet.create({
  pad: { alignItems: 'center', gap: u(12), paddingHorizontal: gutter, paddingTop: u(24), paddingBottom: u(16) },
  words: { maxWidth: u(508), gap: u(8), marginBottom: u(8) },
  message: { minHeight: u(24) },
})
