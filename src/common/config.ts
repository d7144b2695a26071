/**
 * The deployment's settings: addresses end in "/" unless the name's line says otherwise. The device host reads them
 * and hands them to the app, which applies them before anything else runs.
 */
const settings = {
  /** "production" turns analytics on. */
  environment: '',

  baseUrlNest: '',
  baseUrlPHP: '',
  paymentBaseUrl: '',
  /** Web back office, for restaurants outside Indonesia and in it. */
  baseUrlPartner: '',
  baseUrlPartnerID: '',
  /** The guests' web app, likewise; no final "/". */
  baseUrlUserApp: '',
  baseUrlUserAppID: '',
  /** Image store. */
  cloudFront: '',
  /** Application id of the device sync. */
  realmProjectKey: '',
  /** WebSocket address of the device sync; no final "/". */
  syncUrl: '',

  /** Cipher of staff PINs: 32 and 16 characters. */
  jwtEncryptionKey: '',
  jwtEncryptionKeyIV: '',
  /** Key under which the back office signs administrators' PINs. */
  ENCRYPTION_SECRET: '',

  jitsuKey: '',
  trackingHost: '',
  jitsuKeyDev: '',
  trackingHostDev: '',
  sentryDSN: '',
  sentryDSNDebug: '',

  /** Tags by which the back end and analytics know the iOS and the Android build. */
  kRNR: '',
  kRNRA: '',
  /** Names of the two builds' version records. */
  iosVersionRecord: '',
  androidVersionRecord: '',

  appStoreLink: '',
  playStoreLink: '',
  iMinStoreLink: '',
  aboutUs: '',
  tnc: '',
  privacyPolicy: '',
  /** Where the Malaysian tax authority explains the service tax. */
  taxInfoSite: '',
}

export type Settings = typeof settings
export type SettingName = keyof Settings

export const Config: Readonly<Settings> = settings

export const settingNames = Object.keys(settings) as SettingName[]

export function applySettings(values: Partial<Settings>): void {
  for (const name of settingNames) settings[name] = values[name] ?? settings[name]
}
