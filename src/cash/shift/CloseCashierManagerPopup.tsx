import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { Otp } from '../../access/Otp'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector } from '../../store'
import { MyAppText, NoteAlert, Row, Ruled, Section, useString } from '../../ui'
import { CashPopup } from '../CashPopup'
import { useHiding, useTill } from '../till'
import { approveClosing, dropAttempt } from './steps'

/** How far the count is off, and the PIN with which a manager closes all the same. */
export function CloseCashierManagerPopup() {
  const string = useString()
  const till = useTill()
  const attempt = useAppSelector(({ realmReducer }) => realmReducer.closeCashierReportObject)
  // After a write that failed, the pad is empty for the next try.
  const [tries, setTries] = useState(0)
  useHiding('closeCashierManagerVisible')
  if (!attempt) return null

  const approve = () => {
    approveClosing(till, attempt)
    setTries(tries + 1)
  }

  return (
    <CashPopup
      title={string('closeCashier')}
      counterLine="closingCashierForBillingCounter"
      width={600}
      onClose={() => dropAttempt(till.store)}
    >
      <Section gap={20}>
        <NoteAlert desc={string('managerNote')} />
        <Ruled style={styles.figures}>
          <AmountRow title={string('expectedCashInDrawer')} amount={attempt.cash_in_drawer_amount} />
          <AmountRow title={string('actualCashInDrawer')} amount={attempt.enter_closing_amount} />
          <AmountRow isOff title={string('accessShortCash')} amount={attempt.excess_or_Short_amount} />
        </Ruled>
      </Section>
      <Otp key={tries} heading={string('pin4')} subHeading={string('managerPin')} onSuccessHandler={approve} />
    </CashPopup>
  )
}

function AmountRow({ title, amount, isOff }: { title: string; amount: number | null; isOff?: boolean }) {
  const money = useMoney()
  return (
    <Row gap={12} style={[styles.figure, isOff && styles.off]}>
      <MyAppText size={isTablet ? 14 : 12} weight={isOff ? 'bold' : 'regular'} style={Styles.grow}>
        {title}
      </MyAppText>
      <MyAppText money size={isOff && isTablet ? 32 : 20} weight="bold" tone={isOff ? 'red' : 'ink'}>
        {money(amount)}
      </MyAppText>
    </Row>
  )
}

const styles = StyleSheet.create({
  figures: { overflow: 'hidden', borderWidth: 1, borderRadius: u(8), borderColor: Colors.line },
  figure: { minHeight: u(52), paddingHorizontal: u(16) },
  off: { minHeight: u(64), backgroundColor: Colors.redTint },
})
