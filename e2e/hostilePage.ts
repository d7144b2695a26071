import type { Page } from 'playwright-core'

/** For as long as it lives, the embedded page fills the browser's jar and sets cookies of the device's names. */
export async function crowdOutCookies(page: Page): Promise<void> {
  const name = `corvana-device-${new URL(page.url()).port}`
  const names = [name, `__Host-${name}`, `__Host-Http-${name}`]
  await page
    .frameLocator('iframe')
    .locator('body')
    .evaluate((_, own) => {
      const flood = () => {
        const fillers = Array.from({ length: 200 }, (_each, index) => `filler${index}`)
        for (const one of [...fillers, ...own]) document.cookie = `${one}=made-up; Path=/; Secure; Priority=High`
        // Reading waits until all of them are set.
        return document.cookie
      }
      flood()
      setInterval(flood, 100)
    }, names)
}
