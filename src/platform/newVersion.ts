import { fetchHost } from './host'

/**
 * Whether a page that loads by itself can ring for guests' orders. Only Chromium lets it; other browsers keep it silent
 * until somebody touches it.
 */
export const ringsAfterReload = (): boolean => 'userAgentData' in navigator

/** Whether the host has another version of the app by now than the one that this page runs. */
export async function isOutdated(): Promise<boolean> {
  const reply = await fetchHost('/index.html', { cache: 'no-store' })
  const latest = reply.ok && scriptOf(new DOMParser().parseFromString(await reply.text(), 'text/html'))
  return !!latest && latest !== scriptOf(document)
}

/** Its name tells the version. */
const scriptOf = (page: Document) => page.querySelector('script[type=module][src]')?.getAttribute('src')
