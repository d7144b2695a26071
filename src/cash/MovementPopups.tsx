/*
 * Shows the three popups in which staff open the drawer without a sale: cash in, cash out and a
 * plain kick. They differ only in the settings they hand to one shared form, which gathers name,
 * amount and reason, builds a journal entry from them and passes it on with the given write. The
 * outcome decides which popups close.
 */
import { AppConstants } from '../common/appConstants'
import type { TextKey } from '../i18n'
import type { PopupFlag } from '../store/popup'
import { Section, useString } from '../ui'
import { CashPopup, DateBand } from './CashPopup'
import { kickDrawer, moveCash, type DrawerWrite } from './drawer'
import { complaintAbout, entryOf, useEntryForm } from './form/entryForm'
import { AmountField, DoneButton, StaffField } from './form/fields'
import { Reasons } from './form/Reasons'
import { enter, hide, useTill } from './till'

export const CashInPopup = () => (
  <MovementPopup
    flag="cashInVisible"
    type={AppConstants.kCashIn}
    write={moveCash}
    title="cashIn"
    counterLine="cashInForBillingCounter"
    reasons={['customerRefund', 'sellNonMenutItems', 'tip']}
    success="cashInDoneSuccess"
  />
)

export const CashOutPopup = () => (
  <MovementPopup
    flag="cashOutVisible"
    type={AppConstants.kCashOut}
    write={moveCash}
    title="cashOut"
    counterLine="cashOutForBillingCounter"
    reasons={['customerRefund', 'cancelOrder', 'purchases', 'paidToStaff']}
    success="cashOutDoneSuccess"
  />
)

export const DrawerKickPopup = () => (
  <MovementPopup
    flag="drawerKickVisible"
    type={AppConstants.kDrawerKick}
    write={kickDrawer}
    title="drawerKick"
    counterLine="drawerKickForBillingCounter"
    reasons={['customerRefund', 'customerChangeRequest', 'cashFloatChange']}
    success="drawerKickSuccess"
  />
)

/**
 * The reasons must hold at least one key, since the first is chosen at the start.
 */
interface Movement {
  flag: PopupFlag
  type: string
  write: DrawerWrite
  title: TextKey
  counterLine: TextKey
  reasons: readonly TextKey[]
  success: TextKey
}

/** Who opens the drawer without a sale, for how much and why. */
function MovementPopup({ flag, type, write, title, counterLine, reasons, success }: Movement) {
  const string = useString()
  const till = useTill()
  const movesCash = type !== AppConstants.kDrawerKick
  // A kick moves no cash, and its amount field is left out below. Starting at 0 instead of ''
  // keeps the missing-amount complaint, which tests for '', from blocking Done.
  const fields = useEntryForm({ reason: reasons[0], amount: movesCash ? '' : 0 })

  const done = () => {
    // State is read at the press, not at the render, so the entry is built from the store as it
    // stands then.
    const entry = entryOf(till.store.getState(), type, fields.form)
    const outcome = enter(till, write, entry, success)
    // Only a written entry hides the drawer popup too; after a failure neither is hidden here, and
    // the form keeps what was typed.
    if (outcome === 'written') hide(till.store, 'cashDrawerVisible')
    // The drawer's own popup, underneath, offers to open a cashier that is closed.
    if (outcome !== 'failed') hide(till.store, flag)
  }

  return (
    <CashPopup
      title={string(title)}
      counterLine={counterLine}
      onClose={() => hide(till.store, flag)}
      footer={<DoneButton complaint={complaintAbout(fields.form, 'reason')} onPress={done} />}
    >
      <DateBand />
      <Section gap={20}>
        <StaffField {...fields} />
        {movesCash && <AmountField {...fields} label="amountInRM" />}
        <Reasons {...fields} reasons={reasons} />
      </Section>
    </CashPopup>
  )
}
