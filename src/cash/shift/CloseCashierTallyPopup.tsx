import { Scale } from 'lucide-react'
import { StyleSheet } from 'react-native'
import { Colors, u } from '../../common/theme'
import { useAppSelector, useAppStore } from '../../store'
import { BillCounterSubHeading, Button, Explanation, Question, useString } from '../../ui'
import { useCounterLine } from '../CashPopup'
import { useHiding } from '../till'
import { callManager, dropAttempt, reTally } from './steps'

/** Says that the count is off, but not by how much: that is for a manager to see. */
export function CloseCashierTallyPopup() {
  const string = useString()
  const store = useAppStore()
  const counterLine = useCounterLine('closingCashierForBillingCounter')
  const hasMoved = useAppSelector(({ realmReducer }) => realmReducer.closeCashierReportObject?.hasMoved)
  useHiding('closeCashierTallyVisible')
  return (
    <Question
      band
      icon={Scale}
      tone="amber"
      heading={string('notTallied')}
      onClose={() => dropAttempt(store)}
      footer={
        <>
          <Button main grow kind="outline" title={string('callManager')} onPress={() => callManager(store)} />
          <Button main grow title={string('reTally')} onPress={() => reTally(store)} />
        </>
      }
    >
      {counterLine && <BillCounterSubHeading subHeading={counterLine} textStyles={styles.counter} />}
      <Explanation text={string(hasMoved ? 'cashMovedSinceCount' : 'notTalliedDesc')} />
    </Question>
  )
}

const styles = StyleSheet.create({
  counter: { flexGrow: 1, fontSize: u(16), textAlign: 'center', color: Colors.ink },
})
