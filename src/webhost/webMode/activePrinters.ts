import { failureText, JITSU_EVENTS, jitsuEvent } from '../../analytics'
import { AppConstants } from '../../common/appConstants'
import { apisRequestGet } from '../../net'
import { connectToPrinter } from '../../platform/printer'
import { reportFailure } from '../../platform/reportFailure'
import { every } from '../../platform/timers'
import type { OpenRecord, RootState } from '../../store'
import { sessionSettings, type HostedPage } from '../hostedPage'
import { isPrintV2RunFromRN } from '../pageAddress'

const tickEvery = 3000
const sweepEvery = 30_000
const refreshEvery = 30_000

interface ActivePrinter {
  id: string
  ip: string
  isConnected: boolean
}

export type ActivePrinters = ReturnType<typeof createActivePrinters>

const runsPrintEvents = (state: RootState) =>
  Boolean(sessionSettings(state).global?.print_v2_enabled) && isPrintV2RunFromRN(state)

/** The printers that the server lists, and which of them answer. The page hears every result; the store none. */
export function createActivePrinters() {
  let printers: ActivePrinter[] = []
  const pingQueue = new Set<string>()
  let stopSweep = () => {}

  const checkForPrinterStatus = (ip: string) => void (ip && pingQueue.add(ip))
  const startPrinterStatusListIteration = () => printers.forEach(({ ip }) => checkForPrinterStatus(ip))

  function mark(ip: string, isConnected: boolean): void {
    printers = printers.map((printer) => (printer.ip === ip ? { ...printer, isConnected } : printer))
  }

  async function fetchActivePrinterList(restaurantId: string | number): Promise<void> {
    const address = AppConstants.active_printers_list + restaurantId
    const { data: reply } = await apisRequestGet<{ data: OpenRecord }>(address, false)
    if (Number(reply.statusCode) !== 200) return
    const before = printers
    printers = createAndUpdateActivePrinterList(reply.data ?? {}, before)
    if (printers.length === before.length) return
    stopSweep()
    pingQueue.clear()
    startPrinterStatusListIteration()
    stopSweep = every(sweepEvery, startPrinterStatusListIteration)
  }

  async function executePingCheck({ frame, host }: HostedPage, ip: string): Promise<void> {
    const note = (text: string) => {
      const log = JSON.stringify(`ipAddressForPingCheck: ${text}`)
      jitsuEvent(JITSU_EVENTS.PRINT_V2_LOGS, { location: host.name, log })
    }
    note(ip)
    let isConnected = false
    try {
      isConnected = await connectToPrinter(ip)
      note(`${ip}, status: ${isConnected ? 'Connected' : 'Not Connected'}`)
    } catch (error) {
      reportFailure(`The check of printer ${ip}`, error)
      jitsuEvent(JITSU_EVENTS.PRINT_V2_ERROR, { location: host.name, error: failureText(error) })
    }
    mark(ip, isConnected)
    frame.post({ ip, action: AppConstants.k_printer_status, printer_status: isConnected ? 1 : 0 })
  }

  return {
    checkForPrinterStatus,
    mark,
    connectedIds: () => printers.filter(({ isConnected }) => isConnected).map(({ id }) => id),
    /** Checks one queued address a tick, and keeps the list fresh where the app runs the print events. */
    start(page: HostedPage): () => void {
      const stopTick = every(tickEvery, () => {
        const [ip] = pingQueue
        if (pingQueue.delete(ip)) void executePingCheck(page, ip)
      })
      const state = page.store.getState()
      const restaurantId = runsPrintEvents(state) && state.user.loggedInUser_Details.restaurant_id
      const refresh = () => void (restaurantId && fetchActivePrinterList(restaurantId))
      const stopRefresh = every(refreshEvery, refresh)
      refresh()
      return () => [stopTick, stopRefresh, stopSweep].forEach((stop) => stop())
    },
  }
}

/** An address keeps its last result. */
function createAndUpdateActivePrinterList(addresses: OpenRecord, before: readonly ActivePrinter[]): ActivePrinter[] {
  return Object.entries(addresses).flatMap(([id, ip]) => {
    if (typeof ip !== 'string' || !ip.includes(':')) return []
    return { id, ip, isConnected: before.find((printer) => printer.ip === ip)?.isConnected ?? false }
  })
}
