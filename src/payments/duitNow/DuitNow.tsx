import { useEffect, useRef, useState } from 'react'
import { AppConstants } from '../../common/appConstants'
import { string } from '../../i18n'
import { customerDisplay } from '../../platform/customerDisplay'
import { showToast } from '../../platform/toast'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, useAppStore } from '../../store'
import { selectGlobalSettings } from '../../store/selectors/restaurant'
import { Button, Figure, useDelay } from '../../ui'
import { useOnePayment } from '../counter/useOnePayment'
import { useDuitNowWatch } from '../onlinePayments'
import { DuitNowFace } from './DuitNowFace'
import { getQrData } from './getQrData'

/** The guest scans a code: the restaurant's own where it has one, otherwise one that is made for this bill. */
export function DuitNow() {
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
  const money = useMoney()
  const { due, isBusy, pay, close } = useOnePayment('duitNowVisible')
  const [wasPaidAlready, setPaidAlready] = useState(false)
  useDelay(wasPaidAlready ? 2000 : null, close)

  const paymentReceivedAcknowledge = () => {
    setPaidAlready(due === 0)
    void pay({ method: boostDuitNow, amount: due, transactionId: '' })
  }
  return (
    <DuitNowFace mode="static" qrData={qrData} isBusy={isBusy}>
      <Figure size={32} align="center">
        {money(due)}
      </Figure>
      <Button main title={string('paymentReceived')} onPress={paymentReceivedAcknowledge} />
    </DuitNowFace>
  )
}

/** The payment service records the payment itself. A code that may no longer be good is never on show. */
function DynamicCode() {
  const store = useAppStore()
  const [attempt, setAttempt] = useState(1)
  const [answer, setAnswer] = useState<{ attempt: number; qrData: string | null } | null>(null)
  useDuitNowWatch()

  useEffect(() => {
    let isCurrent = true
    customerDisplay.clear()
    void getQrData(store.getState()).then((qrData) => {
      if (!isCurrent) return
      setAnswer({ attempt, qrData })
      if (qrData) customerDisplay.showQr(qrData)
    })
    return () => void (isCurrent = false)
  }, [store, attempt])

  const loading = answer?.attempt !== attempt
  return (
    <DuitNowFace mode="dynamic" qrData={loading ? null : answer.qrData}>
      <Button kind="outline" title={string('regenerateQr')} busy={loading} onPress={() => setAttempt(attempt + 1)} />
    </DuitNowFace>
  )
}
