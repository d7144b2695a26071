import { watch } from 'node:fs'
import { createServer } from 'node:http'
import { fileURLToPath } from 'node:url'
import { createServer as createVite } from 'vite'
import type { AppFiles } from './appFiles'
import { runHost } from './main'
import { refuse } from './replies'

/** The host of `npm run dev`. It serves the app's sources, and tells the open window what has been edited in them. */
async function appInSources(): Promise<AppFiles> {
  // This server never listens. It only hands Vite the WebSockets that the host has let in.
  const sockets = createServer()
  const vite = await createVite({
    root: fileURLToPath(new URL('..', import.meta.url)),
    appType: 'mpa',
    // Vite needn't check host names: the host has done so.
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

/**
 * A built app that ran at this address has left a service worker, which would go on showing that app. This one takes
 * its place, deletes what it stored, and removes itself.
 */
const leavingWorker = `
addEventListener('install', () => skipWaiting())
addEventListener('activate', (event) => event.waitUntil(leave()))
async function leave() {
  await registration.unregister()
  const names = await caches.keys()
  await Promise.all(names.map((name) => caches.delete(name)))
  if (names.length > 0) for (const window of await clients.matchAll()) await window.navigate(window.url)
}`

// The bridge is read and not imported, so its edits need a watch of their own to restart the host.
watch(new URL('./backOffice/bridge.js', import.meta.url), () => process.emit('SIGTERM'))

await runHost(await appInSources())
