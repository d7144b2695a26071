import { StyleSheet } from 'react-native'
import { OrderType } from '../../common/orderStatus'
import { shownNumber } from '../../common/phoneNumber'
import { Colors, touch, u } from '../../common/theme'
import { useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { MyAppText, Row, Touchable, useString } from '../../ui'
import { useOrderTaking, useParticulars } from '../creation/useOrderTaking'

/** Order type, table and customer, each a button that changes it. */
export function CartHeader() {
  const string = useString()
  const dispatch = useAppDispatch()
  const taking = useOrderTaking()
  const { table, customer } = useParticulars()
  const entry = useAppSelector(({ dashboard }) => dashboard.selectOrderTypeObject)
  const typeName = entry?.name?.toUpperCase() ?? ''
  const orderTypeHandler = () => dispatch(setPopupVisible('selectOrderTypeVisible', true))
  const tableHandler = () => taking.edit('table')
  const customerHandler = () => taking.edit('customer')
  return (
    <Row gap={8} style={styles.row}>
      <InfoButton
        title={typeName}
        subTitle={string('orderType')}
        disabled={taking.isAddItemFlow}
        onPress={orderTypeHandler}
      />
      {typeName !== 'TAKEAWAY' && (
        <InfoButton
          title={table?.table_no?.toUpperCase() || '-'}
          subTitle={string('tableNoLabel')}
          disabled={entry?.order_type !== OrderType.DineIn}
          onPress={tableHandler}
        />
      )}
      <InfoButton
        title={customer.name || (customer.phone ? shownNumber(customer.dialCode, customer.phone) : '-')}
        subTitle={string('customer')}
        onPress={customerHandler}
      />
    </Row>
  )
}

interface InfoButtonProps {
  title: string
  subTitle: string
  disabled?: boolean
  onPress(): void
}

function InfoButton({ title, subTitle, ...press }: InfoButtonProps) {
  return (
    <Touchable {...press} style={[styles.button, press.disabled && styles.disabled]}>
      <MyAppText numberOfLines={1} size={16} weight="bold" tone="blue" style={styles.title}>
        {title}
      </MyAppText>
      <MyAppText numberOfLines={1} size={12} tone="quiet">
        {subTitle}
      </MyAppText>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: u(16), paddingVertical: u(12) },
  button: {
    flex: 1,
    height: touch(52),
    justifyContent: 'center',
    paddingLeft: u(12),
    paddingRight: u(4),
    borderWidth: 1,
    borderRadius: u(4),
    borderColor: Colors.lineStrong,
  },
  disabled: { opacity: 0.6 },
  title: { lineHeight: u(20) },
})
