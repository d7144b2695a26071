import { useEffect, useEffectEvent, useImperativeHandle, useRef, type Ref } from 'react'
import { useStore } from 'react-redux'
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { determineConnectionType } from '../common/printerAddress'
import { isPrintV2Enabled } from '../common/restaurantSettings'
import { string } from '../i18n'
import { isBluetoothOn } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'
import { useAppSelector, type AppStore } from '../store'
import { updatePrinterConnectionStatus, type PrinterStatusResult } from './printerList'
import { acknowledgePrintToBackend, startPrintEventPoll, type TakenIds } from './printEvents'
import type { PrintRequest } from './printRequest'
import { startPrinting, type PrintInputs } from './startPrinting'

interface Props extends PrintInputs {
  isReadyForPrint: boolean
  setIsReadyForPrint(isReady: boolean): void
  ref?: Ref<PrintOfflineHandle>
}

/** What the iOS printing module reports. */
export interface NativePrinterEvent extends PrintRequest {
  ip?: string
  msg?: string
  isForCashDrawer?: boolean
}

export interface PrintOfflineHandle {
  onPrinterConnected(event: NativePrinterEvent): void
}

/** Prints what its screen asks for, as soon as the screen says that it is ready; shows nothing. */
export function PrintOfflineComponent({ isReadyForPrint, setIsReadyForPrint, ref, ...inputs }: Props) {
  const store = useStore() as AppStore
  const taken = useRef<TakenIds>(new Set())
  const printsEvents = useAppSelector(({ realmReducer }) => isPrintV2Enabled(realmReducer.restaurantDetail))

  useEffect(() => {
    if (printsEvents) startPrintEventPoll(store, taken.current)
  }, [store, printsEvents])

  // One rise of the flag is one print, whatever the inputs do meanwhile.
  const print = useEffectEvent(async () => {
    await checkBluetoothStatus(store, inputs, taken.current)
    setIsReadyForPrint(false)
  })
  useEffect(() => {
    if (isReadyForPrint) void print()
  }, [isReadyForPrint])

  useImperativeHandle(ref, () => ({ onPrinterConnected: (event) => onPrinterConnected(store, event) }), [store])
  return null
}

async function checkBluetoothStatus(store: AppStore, inputs: PrintInputs, taken: TakenIds): Promise<void> {
  try {
    const printers = store.getState().dashboard.printerIdsListForV2
    const needsBluetooth = printers.some(({ ip }) => determineConnectionType(ip) === 'bluetooth')
    if (needsBluetooth && !(await isBluetoothOn())) return showToast(string('turnOnBluetooth'))
    startPrinting(store, inputs, taken)
  } catch (error) {
    reportFailure('PrintOfflineComponent', error)
    jitsuEvent(JITSU_EVENTS.PRINT_ERROR, { error })
  }
}

function onPrinterConnected(store: AppStore, event: NativePrinterEvent): void {
  if (event.action === 'printer_status') updatePrinterConnectionStatus(store, event as PrinterStatusResult)
  if (event.action === 'new_print_format') acknowledgePrintToBackend(store, event)
  if (event.msg !== undefined) showToast(string('printing'))
  if (event.isForCashDrawer) {
    showToast(string(event.printer_status === 0 ? 'cashDrawerFailureMsg' : 'cashDrawerSuccessMsg'))
  }
}
