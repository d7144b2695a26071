/*
 * Sends a typed voucher code to the server and shows the answer. "Apply" checks the code and the
 * connection, then either sends at once or puts the code into `waiting`, whose delay sends it
 * later. A refusal comes back as a text key shown at the field; an acceptance closes the popup
 * after two seconds.
 */
import { useState } from 'react'
import { string, type TextKey } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionTypes, useAppSelector, useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Field, Popup, Section, useDelay } from '../../ui'
import { applyVoucher } from './requests'

/** Codes can't be tried out faster than this, however often the popup is opened. */
const betweenRequests = 5000
/**
 * Kept in the module, as component state would start anew with each opening. It is a time on the
 * clock of `performance.now()`, which a change of the system time doesn't move.
 */
let earliestRequest = 0

/** Takes the code of the chosen voucher. An "Apply" that waits for its turn ends with the popup. */
export function VoucherPopup() {
  const { dispatch, getState } = useAppStore()
  const title = useAppSelector(({ payments }) => payments.selectedVoucher?.title ?? '')
  const [code, setCode] = useState('')
  const [error, setError] = useState<TextKey | null>(null)
  const [waiting, setWaiting] = useState<{ code: string; ms: number } | null>(null)
  const [request, setRequest] = useState<'sent' | 'accepted' | null>(null)

  const exitHandler = () => dispatch(setPopupVisible('voucherVisible', false))
  const send = async (sentCode: string) => {
    earliestRequest = performance.now() + betweenRequests
    setWaiting(null)
    setRequest('sent')
    const refusal = await applyVoucher(getState(), sentCode)
    setError(refusal)
    setRequest(refusal ? null : 'accepted')
  }
  useDelay(waiting?.ms ?? null, () => waiting && void send(waiting.code))
  useDelay(request === 'accepted' ? 2000 : null, exitHandler)

  const applyHandler = () => {
    if (request) return
    // The list of vouchers compares this with the code on an arriving payment, so it is stored
    // before the request goes out.
    dispatch({ type: ActionTypes.SET_VOUCHER_CODE, payload: code })
    setError(code ? null : 'addingVoucherCodeRequired')
    if (!code) return
    if (!getState().user.netStatus) return showToast(string('voucherCantApply'))
    // After a request at 12,000 ms, an "Apply" at 14,000 has 17,000 - 14,000 = 3,000 ms to wait;
    // from 17,000 on it goes out at once.
    const ms = earliestRequest - performance.now()
    if (ms > 0) setWaiting({ code, ms })
    else void send(code)
  }
  const voucherCodeHandler = (text: string) => {
    setCode(text.trim())
    setError(null)
  }

  return (
    <Popup
      title={title}
      width={560}
      loading={request !== null}
      onClose={exitHandler}
      footer={<Button main grow title={string('apply')} dimmed={!code} onPress={applyHandler} />}
    >
      <Section>
        <Field
          autoFocus
          hideWarningImg
          label={string('enterVoucherCode')}
          placeholder={string('enterCode')}
          value={code}
          error={error && string(error)}
          showRedClearIcon={error !== null}
          loading={waiting !== null}
          onChangeText={voucherCodeHandler}
          onSubmitEditing={applyHandler}
          blurOnSubmit={false}
        />
      </Section>
    </Popup>
  )
}
