import { mkdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'

let pictures = 0

/** Keeps how the page looked when something went wrong, and tells where. */
export async function keepPicture(page: Page, title: string): Promise<string> {
  const folder = join(tmpdir(), 'corvana-failures')
  mkdirSync(folder, { recursive: true })
  const path = join(folder, `${title.replace(/\W+/g, '-')}-${++pictures}.png`)
  await page.screenshot({ path })
  return path
}
