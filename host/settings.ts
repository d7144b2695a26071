import { randomInt } from 'node:crypto'
import { existsSync, linkSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { Config, settingNames, type Settings } from '../src/common/config'
import { readOwnFile, removeOwnFile } from './ownFile'

export interface Deployment {
  dataDir: string
  /** Port of the back end that runs on this machine. */
  backendPort: number
}

/** Settings of the host itself, which no window gets. */
const hostOptions = {
  /** "on", or the name or address under which tablets and phones reach this machine. */
  network: '',
  /** Serial lines of paired Bluetooth printers: "00:11:22:AA:BB:CC=/dev/rfcomm0,...". */
  bluetoothPrinters: '',
}
export type HostOptions = typeof hostOptions

/**
 * The deployment's settings, the same for host and back end. Each comes from the environment
 * (`CORVANA_BASE_URL_NEST` for `baseUrlNest`), else from `settings.json` in the data folder, else it is that of the
 * sample restaurant on this machine.
 */
export function readSettings({ dataDir, backendPort }: Deployment): Settings {
  const usual = { ...sampleServices(backendPort), ...readSecrets(dataDir) }
  const settings = chosen(settingNames, readOwnSettings(dataDir), usual) as Settings
  for (const name of bases) settings[name] = settings[name].replace(/[^/]$/, '$&/')
  const wrong = [...bases, 'syncUrl' as const].find((name) => !/^$|^(http|ws)s?:\/\/./.test(settings[name]))
  if (wrong) throw new Error(`"${wrong}" is no whole address, with "https://" or the like in front: ${settings[wrong]}`)
  return settings
}

/** Addresses that end in "/", even where the owner left it out: paths are put right behind them. */
const bases = [
  'baseUrlNest',
  'baseUrlPHP',
  'paymentBaseUrl',
  'baseUrlPartner',
  'baseUrlPartnerID',
  'cloudFront',
] as const

export function readHostOptions(dataDir: string): HostOptions {
  const options = chosen(Object.keys(hostOptions), readOwnSettings(dataDir), hostOptions) as HostOptions
  return { ...options, network: networkChoice(options.network) }
}

/** No machine's names: taken for one, "disabled" would open the host to the network. */
const noNames = /^(disabled|enabled|none|wifi|localhost)$/

/** Empty for no, "on" for yes, else the name or address under which this machine is reached. */
function networkChoice(value: string): string {
  const text = value.trim().toLowerCase()
  if (/^(off|false|no|0|)$/.test(text)) return ''
  if (/^(on|true|yes|1)$/.test(text)) return 'on'
  const address = `https://${text}`
  if (!noNames.test(text) && URL.canParse(address) && new URL(address).hostname === text) return text
  throw new Error(
    `"network" is "on", "off" or this machine's own name or address, such as "192.168.1.50"; not "${value}"`,
  )
}

type Values = Record<string, string | undefined>

const chosen = (names: string[], own: Values, usual: Values): Values =>
  Object.fromEntries(names.map((name) => [name, process.env[variableOf(name)] ?? own[name] ?? usual[name] ?? '']))

const variableOf = (name: string) => `CORVANA_${name.replace(/([a-z0-9])([A-Z])/g, '$1_$2').toUpperCase()}`

function readOwnSettings(dataDir: string): Values {
  const file = join(dataDir, 'settings.json')
  if (!existsSync(file)) return {}
  const values = readOwnFile(file)
  const isList = typeof values === 'object' && values !== null && !Array.isArray(values)
  if (!isList) throw new Error(`${file} must hold names and values, such as { "network": "on" }`)
  const unknown = Object.keys(values).filter((name) => !Object.hasOwn({ ...Config, ...hostOptions }, name))
  if (unknown.length > 0) throw new Error(`${file} names settings that don't exist: ${unknown.join(', ')}`)
  return Object.fromEntries(
    Object.entries(values).flatMap(([name, value]) => (value === null ? [] : [[name, `${value}`]])),
  )
}

function sampleServices(port: number): Partial<Settings> {
  const backend = `http://127.0.0.1:${port}`
  return {
    environment: 'sample',
    baseUrlNest: `${backend}/`,
    baseUrlPHP: `${backend}/php/`,
    paymentBaseUrl: `${backend}/payments/`,
    baseUrlPartner: `${backend}/office/`,
    baseUrlPartnerID: `${backend}/office/`,
    baseUrlUserApp: `${backend}/guest`,
    baseUrlUserAppID: `${backend}/guest`,
    cloudFront: `${backend}/images/`,
    syncUrl: `ws://127.0.0.1:${port}/sync`,
    realmProjectKey: 'corvana-sample',
    kRNR: 'partner-ios',
    kRNRA: 'partner-android',
    iosVersionRecord: 'partner-ios',
    androidVersionRecord: 'partner-android',
    taxInfoSite: 'https://mysst.customs.gov.my/',
  }
}

const secretLengths = { jwtEncryptionKey: 32, jwtEncryptionKeyIV: 16, ENCRYPTION_SECRET: 69 } as const
type Secrets = Record<keyof typeof secretLengths, string>

/**
 * Keys that are made once for the sample restaurant; the PINs in its database depend on them. Host and back end start
 * at the same time, and both may make some. Only one can link its file to the final name, and both then read that one.
 */
function readSecrets(dataDir: string): Secrets {
  const file = join(dataDir, 'secrets.json')
  if (!existsSync(file)) {
    mkdirSync(dataDir, { recursive: true, mode: 0o700 })
    const draft = `${file}.${process.pid}`
    const secrets = Object.entries(secretLengths).map(([name, length]) => [name, randomText(length)])
    writeFileSync(draft, JSON.stringify(Object.fromEntries(secrets), null, 2), { mode: 0o600, flush: true })
    try {
      linkSync(draft, file)
    } catch (cause) {
      if ((cause as NodeJS.ErrnoException).code !== 'EEXIST') throw cause
    } finally {
      removeOwnFile(draft)
    }
  }
  return readOwnFile(file)
}

const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789!#%&*+-=?@^_'
const randomText = (length: number) => Array.from({ length }, () => alphabet[randomInt(alphabet.length)]).join('')
