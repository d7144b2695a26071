import { useEffect, useRef, useState } from 'react'
import { AppConstants } from '../../common/appConstants'
import { untilServerKnows } from '../../database'
import { string } from '../../i18n'
import { customerDisplay } from '../../platform/customerDisplay'
import { showToast } from '../../platform/toast'
import { useMoney } from '../../shared/useMoney'
import { useAppDispatch, useAppSelector, useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectGlobalSettings } from '../../store/selectors/restaurant'
import { Button, Column, Figure, MyAppText, useDelay } from '../../ui'
import { useDue } from '../counter/useDue'
import { useOnePayment } from '../counter/useOnePayment'
import { useCodeDoubt, useDuitNowWatch } from '../onlinePayments'
import { selectSettlement } from '../settlement'
import { DuitNowFace } from './DuitNowFace'
import { getQrData } from './getQrData'

const untilClosed = 2000

/**
 * The guest scans a code: the restaurant's own where it has one, otherwise one that is made for this bill. It goes by
 * itself when the bill has been paid, by whatever road.
 */
export function DuitNow() {
  const dispatch = useAppDispatch()
  const isPaid = useAppSelector((state) => selectSettlement(state).isPaid)
  useDelay(isPaid ? untilClosed : null, () => dispatch(setPopupVisible('duitNowVisible', false)))

  const ownCode = useAppSelector((state) => selectGlobalSettings(state)?.duitnow_qrurl?.trim() ?? '')
  const known = useRef(ownCode)
  useEffect(() => {
    if (ownCode !== known.current) showToast(string('reopenThisWindowMsg'))
    known.current = ownCode
  }, [ownCode])
  return ownCode ? <StaticCode qrData={ownCode} /> : <DynamicCode />
}

const boostDuitNow = {
  name: AppConstants.boostDuitNowPaymentMethod,
  data: { channel_id: AppConstants.boostDuitnowChannelId },
}

/** The guest types the amount, and only staff can tell that it has arrived. */
function StaticCode({ qrData }: { qrData: string }) {
  const isMerged = useAppSelector((state) => selectSettlement(state).kind === 'merged')
  const { due, news, isBusy, pay } = useOnePayment('duitNowVisible', isMerged ? untilClosed : 0)
  const paymentReceivedAcknowledge = () => void pay({ method: boostDuitNow, amount: due, transactionId: '' })
  return (
    <DuitNowFace mode="static" qrData={qrData} isBusy={isBusy}>
      <Amount due={due} news={news && string('billHasChanged')} />
      <Button main title={string('paymentReceived')} onPress={paymentReceivedAcknowledge} />
    </DuitNowFace>
  )
}

/** What the guest has to pay, and what staff must hear first. */
function Amount({ due, news }: { due: number; news: string | null }) {
  const money = useMoney()
  return (
    <Column>
      <Figure size={32} align="center">
        {money(due)}
      </Figure>
      <MyAppText center size={14} weight="medium" tone="amber">
        {news ?? ' '}
      </MyAppText>
    </Column>
  )
}

/** The payment service records the payment itself. A code that may no longer be good is never on show. */
function DynamicCode() {
  const store = useAppStore()
  const [attempt, setAttempt] = useState(1)
  // A code asks for a fixed amount, and another till may have been paid or have ended one of merged orders since.
  const { due, news } = useDue('duitNowVisible')
  // A server that was put back to an old copy of its data has forgotten its codes.
  const putBackAt = useAppSelector(({ dashboard }) => dashboard.serverPutBackAt)
  const wanted = `${attempt}: ${due}, ${putBackAt}`
  const [answer, setAnswer] = useState<{ wanted: string; qrData: string | null } | null>(null)
  const doubt = useCodeDoubt()
  useDuitNowWatch()

  useEffect(() => {
    if (due === 0) return
    let isCurrent = true
    customerDisplay.clear()
    const ask = async () => {
      const mayAsk = await untilServerKnows(store, () => isCurrent)
      const qrData = mayAsk ? await getQrData(store.getState()) : null
      if (!isCurrent) return
      setAnswer({ wanted, qrData })
      if (qrData) customerDisplay.showQr(qrData)
    }
    void ask()
    return () => void (isCurrent = false)
  }, [store, wanted, due])

  const loading = answer?.wanted !== wanted
  return (
    <DuitNowFace mode="dynamic" qrData={loading ? null : answer.qrData}>
      <Amount due={due} news={doubt ?? (news && string('billHasChanged'))} />
      <Button kind="outline" title={string('regenerateQr')} busy={loading} onPress={() => setAttempt(attempt + 1)} />
    </DuitNowFace>
  )
}
