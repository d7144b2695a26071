import type { TestProject } from 'vitest/node'
import { ownAddresses } from '../host/address'
import { findBrowser } from './findBrowser'
import { startSystem } from './system'

declare module 'vitest' {
  interface ProvidedContext {
    address: string
    browserPath: string
  }
}

/** All test files share one running system with its sample restaurant, open to the network. */
export default async function setup({ provide }: TestProject) {
  provide('browserPath', findBrowser())
  const system = await startSystem({ CORVANA_NETWORK: ownAddresses()[0] ?? '127.0.0.2' })
  provide('address', system.address)
  return () => system.close()
}
