import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { isTablet, Styles, u } from '../../common/theme'
import type { CashReport } from '../../database/schema'
import type { TextKey } from '../../i18n'
import { startPrinting } from '../../print'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector } from '../../store'
import { Button, gutter, MyAppText, Popup, Row, Ruled, Section, useString } from '../../ui'
import { hide, useTill } from '../till'
import type { ShiftRecords } from './closedShift'
import { keepReport } from './keepReport'

/** A `share` is a part of the amount above it, the `result` what the report comes to. */
type Line = readonly [title: TextKey, field: keyof CashReport, kind?: 'amount' | 'share' | 'result']

const groups: readonly (readonly Line[])[] = [
  [
    ['OpeningShift', 'open_cashier_date_time'],
    ['ClosingShift', 'close_cashier_date_time'],
    ['Staff', 'staff_name'],
    ['billingCounter', 'counter_name'],
  ],
  [
    ['OpeningCashFloat', 'opening_cash_float', 'amount'],
    ['TotalCash-in', 'total_cash_in', 'amount'],
    ['Cash-inSales', 'cash_in_sales', 'share'],
    ['Cash-inOthers', 'cash_in_others', 'share'],
    ['TotalCash-out', 'total_cash_out', 'amount'],
    ['NetCashBalance', 'net_cash_balance', 'amount'],
  ],
  [
    ['ExpectedCashinDrawer', 'expected_cash_in_drawer', 'amount'],
    ['ActualCashinDrawer', 'actual_cash_in_drawer', 'amount'],
    ['Excess/ShortCash', 'excess_short_cash', 'result'],
  ],
  [['CloseCashier', 'close_cashier']],
]

/** The report of the shift that was just closed. */
export function CloseCashierPrintPopup() {
  const string = useString()
  const till = useTill()
  // This device may stand at another counter by now.
  const counter_name = useAppSelector(({ user }) => user.cashierReport.counter_name)
  const [records, setRecords] = useState<ShiftRecords | null>(null)
  useEffect(() => keepReport(till.store, setRecords), [till])

  const isShown = ([, field]: Line) => counter_name || field !== 'counter_name'
  const print = () => records && void startPrinting(till.store, { kind: 'cashier-report', ...records })
  const leave = () => hide(till.store, 'closeCashierPrintVisible')

  return (
    <Popup
      width={640}
      title={string('cashierReport')}
      header={{
        billCounterSubHeading: counter_name ? string('cashierReportBillingCounter', { counter_name }) : undefined,
      }}
      onClose={leave}
      footer={
        <>
          <Button main grow kind="outline" title={string('print')} disabled={!records} onPress={print} />
          <Button main grow title={string('done')} onPress={leave} />
        </>
      }
    >
      <Section title={string('printNote')} />
      <Ruled style={styles.report}>
        {groups.map((lines, group) => (
          <View key={group} style={styles.group}>
            {lines.filter(isShown).map((line) => (
              <CashierReportRow key={line[1]} line={line} />
            ))}
          </View>
        ))}
      </Ruled>
    </Popup>
  )
}

function CashierReportRow({ line: [title, field, kind] }: { line: Line }) {
  const string = useString()
  const money = useMoney()
  const value = useAppSelector(({ user }) => String(user.cashierReport[field] ?? ''))
  const size = isTablet ? 16 : 14
  const isResult = kind === 'result'
  const tone = kind === 'share' ? 'quiet' : isResult && Number(value) ? 'red' : 'ink'
  return (
    <Row gap={12} style={[styles.row, kind === 'share' && styles.share]}>
      <MyAppText size={size} weight={isResult ? 'bold' : 'regular'} style={Styles.grow}>
        {`${string(title).trim()} :`}
      </MyAppText>
      <MyAppText
        money={Boolean(kind)}
        size={isResult ? 24 : size}
        weight={isResult ? 'bold' : 'medium'}
        tone={tone}
        style={styles.value}
      >
        {kind && value ? money(Number(value)) : value}
      </MyAppText>
    </Row>
  )
}

const styles = StyleSheet.create({
  report: { paddingHorizontal: gutter, paddingVertical: u(4) },
  group: { paddingVertical: u(6) },
  row: { minHeight: u(32) },
  share: { paddingLeft: u(24) },
  value: { maxWidth: '65%', textAlign: 'right' },
})
