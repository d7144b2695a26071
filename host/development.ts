import { createServer } from 'node:http'
import { fileURLToPath } from 'node:url'
import { createServer as createVite } from 'vite'
import type { AppFiles } from './appFiles'
import { runHost } from './main'
import { refuse } from './replies'

/** The host of `npm run dev`. It serves the app's sources, and tells the open window what has been edited in them. */
async function appInSources(): Promise<AppFiles> {
  // It never listens: Vite takes over the sockets that the host has let in and hands to it.
  const sockets = createServer()
  const vite = await createVite({
    root: fileURLToPath(new URL('..', import.meta.url)),
    appType: 'mpa',
    // By which name it is asked, the host checks itself.
    server: { middlewareMode: true, ws: { server: sockets }, allowedHosts: true, cors: false },
  })
  return {
    send(request, response, { pathname }) {
      if (pathname === '/serviceWorker.js') return response.writeHead(200, asScript).end(leavingWorker)
      vite.middlewares(request, response, () => refuse(response, 404, 'failed', 'There is no such file'))
    },
    onSocket: (request, socket, head) => void sockets.emit('upgrade', request, socket, head),
  }
}

const asScript = { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-cache' }

/** Takes the place of the worker that a built app has left at this address, which would go on showing that app. */
const leavingWorker = `
addEventListener('install', () => skipWaiting())
addEventListener('activate', (event) => event.waitUntil(leave()))
async function leave() {
  await registration.unregister()
  const names = await caches.keys()
  await Promise.all(names.map((name) => caches.delete(name)))
  if (names.length > 0) for (const window of await clients.matchAll()) await window.navigate(window.url)
}`

await runHost(await appInSources())
