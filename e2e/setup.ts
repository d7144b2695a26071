import { execFileSync } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import type { TestProject } from 'vitest/node'
import { findBrowser } from './findBrowser'

declare module 'vitest' {
  interface ProvidedContext {
    browserPath: string
  }
}

/** Finds the browser, and builds once what every test file starts. */
export default function setup({ provide }: TestProject) {
  provide('browserPath', findBrowser())
  execFileSync(process.execPath, [fileURLToPath(new URL('../scripts/build.mjs', import.meta.url))])
  process.env.TZ = zoneWhereItIs(19)
}

/** The tests play in the evening, whenever they run: no midnight ends the restaurant's day under them. */
function zoneWhereItIs(hour: number): string {
  const hoursBehind = ((new Date().getUTCHours() - hour + 36) % 24) - 12
  return `Etc/GMT${hoursBehind < 0 ? '' : '+'}${hoursBehind}`
}
