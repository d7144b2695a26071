import { randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { join, resolve } from 'node:path'
import { backOfficePortOf } from '../src/common/backOffice'
import { builtApp, type AppFiles } from './appFiles'
import { serveBackOffice } from './backOffice'
import { createCapabilities } from './capabilities'
import { openDevices } from './devices'
import { openFrontDoor } from './frontDoor'
import type { Inside } from './inside'
import { openToNetwork } from './network'
import { writeOwnFile } from './ownFile'
import { roomForCookies } from './ownWindow'
import { createPairingCodes } from './pairingCodes'
import { createPrinters } from './printers'
import { isPrinterAddress } from './printers/address'
import { serveApp } from './requests'
import { isEntry, runService } from './service'
import { readHostOptions, readSettings } from './settings'

export interface HostSetup {
  port: number
  backendPort: number
  dataDir: string
  app: AppFiles
  isAfresh?: boolean
  /** Port of the first virtual printer. */
  printerPort?: number
}

/**
 * The device host: serves the app and does for its windows what a web page can't. It answers this machine, and with
 * the network setting the restaurant's tablets and phones too.
 */
export async function startHost({ port, backendPort, dataDir, app, printerPort = 9101, isAfresh = false }: HostSetup) {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 })
  const options = readHostOptions(dataDir)
  const printers = createPrinters({
    journal: join(dataDir, 'printed-slips'),
    bluetoothPrinters: options.bluetoothPrinters,
    isPrinterAddress: (address) => isPrinterAddress(address, printerPort),
  })
  const inside: Inside = {
    settings: readSettings({ dataDir, backendPort }),
    capabilities: createCapabilities(printers),
    devices: openDevices(join(dataDir, 'devices.json')),
    codes: createPairingCodes(),
    launchKey: readLaunchKey(join(dataDir, 'launch-key')),
    app,
    isAfresh,
  }
  const network = options.network ? openToNetwork(options.network, port, dataDir, inside) : undefined
  const origin = `http://localhost:${port}`
  const own = { origin, invitation: network?.invitation ?? null, isCounter: true }
  const door = await openFrontDoor(port, { counter: serveApp(createServer(roomForCookies), own, inside), network })
  const officeDoor = await openFrontDoor(backOfficePortOf(port), {
    counter: serveBackOffice(createServer(roomForCookies), own, inside),
    network: network && { secure: network.backOffice, welcome: network.welcome },
  })
  const close = async () => {
    await printers.finish()
    await Promise.all([door.close(), officeDoor.close()])
  }
  const address = `${origin}/?key=${inside.launchKey}`
  return { address, greeting: `CorvanaPartner: ${address}\n${(await network?.greeting()) ?? ''}`, close }
}

/**
 * The key in the address that the start prints. It pairs the browsers of this machine, and is kept so that a bookmark
 * works after a restart too.
 */
function readLaunchKey(file: string): string {
  if (!existsSync(file)) writeOwnFile(file, randomBytes(24).toString('base64url'))
  return readFileSync(file, 'utf8')
}

/** Runs the host as a program of its own, with what the launcher tells it. */
export function runHost(app: AppFiles): Promise<void> {
  const { PORT, BACKEND_PORT, PRINTER_PORT, DATA_DIR, AFRESH } = process.env
  const port = Number(PORT ?? 8300)
  return runService(() =>
    startHost({
      port,
      backendPort: Number(BACKEND_PORT ?? port + 1),
      printerPort: Number(PRINTER_PORT ?? 9101),
      dataDir: resolve(DATA_DIR ?? 'data'),
      app,
      isAfresh: AFRESH === 'yes',
    }),
  )
}

if (isEntry(import.meta.url)) await runHost(builtApp(resolve(process.env.APP_DIR ?? 'dist')))
