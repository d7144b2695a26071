import type { ComponentProps } from 'react'
import { now } from '../common/clock'
import { getDateTimeInFormat } from '../common/time'
import type { TextKey } from '../i18n'
import { useAppSelector } from '../store'
import { selectCounterName } from '../store/selectors/cashiers'
import { Popup, Section, useString } from '../ui'

/** A popup that says under its title which billing counter it works on, where there are several. */
export function CashPopup({ counterLine, header, ...popup }: ComponentProps<typeof Popup> & { counterLine: TextKey }) {
  const billCounterSubHeading = useCounterLine(counterLine)
  return <Popup width={640} {...popup} header={{ ...header, billCounterSubHeading }} />
}

export function useCounterLine(text: TextKey): string | undefined {
  const string = useString()
  // A drawer that is closed may be that of a counter which is gone.
  const isClosing = text === 'closingCashierForBillingCounter'
  const counter_name = useAppSelector((state) =>
    isClosing ? state.realmReducer.countedDrawer?.counter_name : selectCounterName(state),
  )
  return counter_name ? string(text, { counter_name }) : undefined
}

export const DateBand = () => <Section title={getDateTimeInFormat(now(), 'DD/MM/YYYY, hh:mm A')} />
