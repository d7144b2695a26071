import type { ReactNode } from 'react'
import type { TextKey } from '../../i18n'
import type { PopupFlag } from '../../store/popup'
import { Button, MyAppText, NoteAlert, Section, useString } from '../../ui'
import { CashPopup, DateBand } from '../CashPopup'
import { hide, useTill, type Till } from '../till'
import { startClosing, startOpening } from './steps'

export function OpenCashierPopup() {
  const string = useString()
  return (
    <Prompt
      flag="openCashierVisible"
      title="openCashier"
      counterLine="openingCashierForBillingCounter"
      onContinue={startOpening}
    >
      <MyAppText size={18} weight="medium" tone="ink">
        {string('openCashierSubtext')}
      </MyAppText>
      <MyAppText size={16}>{string('openCashierNote')}</MyAppText>
    </Prompt>
  )
}

export function CloseCashierPopUp() {
  const string = useString()
  return (
    <Prompt
      flag="closeCashierVisible"
      title="closeCashier"
      counterLine="closingCashierForBillingCounter"
      onContinue={startClosing}
    >
      <NoteAlert title={string('notes')} desc={string('closeCashierManagerConfirmation')} />
      <MyAppText size={16} weight="bold" tone="ink">
        {string('countConfirmationEOD')}
      </MyAppText>
      <MyAppText size={16}>{string('closeCashierConfirmationMsg')}</MyAppText>
    </Prompt>
  )
}

interface PromptProps {
  flag: PopupFlag
  title: TextKey
  counterLine: TextKey
  onContinue(till: Till): void
  children: ReactNode
}

/** Says what the beginning or the end of a shift means, before its form shows. */
function Prompt({ flag, title, counterLine, onContinue, children }: PromptProps) {
  const string = useString()
  const till = useTill()
  const goBack = () => hide(till.store, flag)
  return (
    <CashPopup
      title={string(title)}
      counterLine={counterLine}
      onClose={goBack}
      footer={
        <>
          <Button main grow kind="outline" title={string('goBack')} onPress={goBack} />
          <Button main grow title={string('continue')} onPress={() => onContinue(till)} />
        </>
      }
    >
      <DateBand />
      <Section gap={16}>{children}</Section>
    </CashPopup>
  )
}
