import type { TestProject } from 'vitest/node'
import { findBrowser } from './findBrowser'
import { startSystem } from './system'

declare module 'vitest' {
  interface ProvidedContext {
    address: string
    browserPath: string
  }
}

/** All test files share one running system with its sample restaurant. */
export default async function setup({ provide }: TestProject) {
  provide('browserPath', findBrowser())
  const system = await startSystem()
  provide('address', system.address)
  return system.close
}
