import { StyleSheet } from 'react-native'
import { AppConstants } from '../common/appConstants'
import { isTablet, touch, u } from '../common/theme'
import type { Payment } from '../database/schema'
import { string } from '../i18n'
import { useMoney } from '../shared/useMoney'
import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { setPopupVisible } from '../store/popup'
import { Column, MyAppText, Row, Touchable, useTooltip } from '../ui'
import { isOnlinePaymentEntry } from './methods/offeredMethods'

/** The width of the column with "Delete". */
export const deleteColumn = u(80)

export function PaidBillRow({ payment }: { payment: Payment }) {
  const dispatch = useAppDispatch()
  const money = useMoney()
  const [tooltip, showTooltip] = useTooltip()
  const { payment_id, payment_channel, payment_method, amount, title, code } = payment
  const isOnline = useAppSelector(({ realmReducer }) =>
    isOnlinePaymentEntry(payment_channel, realmReducer.paymentConfigList),
  )
  const isVoucher = payment_channel === AppConstants.kOfflineVoucher

  const tellVoucher = () =>
    showTooltip(string('voucherDetailsWithoutLineBreak', { voucherTitle: title, voucherCode: code }))
  const deletePaymentHandler = () => {
    if (isOnline) return showTooltip(string('disableToDeleteOnlinePayment'))
    dispatch({ type: ActionTypes.SET_DELETING_PAYMENT_ID, payload: payment_id })
    dispatch(setPopupVisible('deletePaymentVisible', true))
  }

  const name = (
    <MyAppText size={16} weight="medium" tone="ink" numberOfLines={2} style={isVoucher && styles.underlined}>
      {payment_method}
    </MyAppText>
  )
  return (
    <Row style={styles.row}>
      <Column grow>
        {isVoucher ? (
          <Touchable onPress={tellVoucher} style={styles.name}>
            {name}
          </Touchable>
        ) : (
          name
        )}
      </Column>
      <MyAppText money size={16} weight="bold" tone="ink">
        {money(amount)}
      </MyAppText>
      <Touchable onPress={deletePaymentHandler} style={[styles.delete, isOnline && styles.dimmed]}>
        <MyAppText size={16} tone={isOnline ? 'quiet' : 'red'}>
          {string('delete')}
        </MyAppText>
      </Touchable>
      {tooltip}
    </Row>
  )
}

const styles = StyleSheet.create({
  row: { minHeight: touch(isTablet ? 56 : 48) },
  name: { justifyContent: 'center' },
  underlined: { textDecorationLine: 'underline', textDecorationStyle: 'dotted' },
  delete: { width: deleteColumn, alignItems: 'flex-end', justifyContent: 'center' },
  dimmed: { opacity: 0.7 },
})
