import type { Locator, Page } from 'playwright-core'

export const tablet = { viewport: { width: 1280, height: 800 }, hasTouch: true }
export const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }

export const isPhone = (page: Page): boolean => page.viewportSize()!.width === phone.viewport.width

export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: true })

export const popup = (page: Page): Locator => page.getByRole('dialog')

export const choose = (page: Page, name: string): Promise<void> => page.getByRole('radio', { name, exact: true }).tap()

export const openTab = (page: Page, name: string): Promise<void> => page.getByRole('tab', { name }).tap()

/** All that stands there, as one line. */
export const textOf = async (part: Locator): Promise<string> => (await part.innerText()).replace(/\s+/g, ' ')

export const startingWith = (text: string, rest = ''): RegExp =>
  new RegExp(`^${text.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&')}${rest}`)
