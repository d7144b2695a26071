/** Keeps the app on the device, so that it opens while the host is away. */

interface WorkerEvent extends Event {
  waitUntil(work: Promise<unknown>): void
}
interface FetchEvent extends WorkerEvent {
  request: Request
  respondWith(response: Promise<Response>): void
}
interface NotificationEvent extends WorkerEvent {
  notification: Notification
}
declare const self: {
  addEventListener(name: 'install' | 'activate', listener: (event: WorkerEvent) => void): void
  addEventListener(name: 'fetch', listener: (event: FetchEvent) => void): void
  addEventListener(name: 'notificationclick', listener: (event: NotificationEvent) => void): void
  skipWaiting(): Promise<void>
  clients: { claim(): Promise<void>; matchAll(): Promise<{ focus(): Promise<unknown> }[]> }
}

/** The build replaces this text by its version and the list of its files. */
const { version, files } = '__BUILD__' as unknown as { version: string; files: string[] }
const appCache = `app-${version}`
const pictureCache = 'pictures'
/** A picture on a line that was cut would hold one of the browser's few connections for minutes. */
const patience = { app: 3000, picture: 10_000 }

self.addEventListener('install', (event) => {
  const keepApp = async () => {
    const cache = await caches.open(appCache)
    await cache.addAll(['/index.html', ...files])
    await self.skipWaiting()
  }
  event.waitUntil(keepApp())
})

self.addEventListener('activate', (event) => {
  const dropOlder = async () => {
    const names = await caches.keys()
    const old = names.filter((name) => name !== appCache && name !== pictureCache)
    await Promise.all(old.map((name) => caches.delete(name)))
    await self.clients.claim()
  }
  event.waitUntil(dropOlder())
})

self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (request.method !== 'GET' || origin !== location.origin) return
  if (request.mode === 'navigate' && pathname === '/') event.respondWith(openApp(request))
  else if (files.includes(pathname)) event.respondWith(keptFile(request))
  else if (request.destination === 'image') event.respondWith(picture(request))
})

self.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(self.clients.matchAll().then(([window]) => window?.focus()))
})

/** Prefers the host's answer to the stored copy, because after an update it is the newer app. */
async function openApp(request: Request): Promise<Response> {
  const giveUp = new Promise<never>((_, reject) => setTimeout(reject, patience.app))
  const answer = await Promise.race([fetch(request), giveUp]).catch(() => null)
  return answer ?? (await caches.match('/index.html')) ?? Response.error()
}

const keptFile = async (request: Request) => (await caches.match(request)) ?? fetch(request)

async function picture(request: Request): Promise<Response> {
  const cache = await caches.open(pictureCache)
  try {
    const response = await fetch(request, { signal: AbortSignal.timeout(patience.picture) })
    if (response.ok) await cache.put(request, response.clone())
    return response
  } catch {
    return (await cache.match(request)) ?? Response.error()
  }
}

export {}
