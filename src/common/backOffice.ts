import type { Settings } from './config'

/** The host shows the back office on a port of its own; the two between belong to the back end and its database. */
export const backOfficePortOf = (appPort: number) => appPort + 3

/** Paths that the host keeps for itself on that port. */
export const bridgePaths = {
  script: '/.corvana/bridge.js',
  forgetCache: '/.corvana/forget-cache',
  forgetAll: '/.corvana/forget-all',
}

type Bases = Pick<Settings, 'baseUrlPartner' | 'baseUrlPartnerID'>

export const backOfficeOf = (settings: Bases, country: unknown) =>
  country === 'ID' ? settings.baseUrlPartnerID : settings.baseUrlPartner

export const isBelow = (address: URL, base: string) => URL.canParse(base) && address.href.startsWith(new URL(base).href)
