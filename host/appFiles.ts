import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { pipeline, type Duplex } from 'node:stream'
import type { Answer } from './replies'

/** What the host serves as the app. */
export interface AppFiles {
  /** Answers with the app's page or one of its files. */
  send: Answer
  /**
   * Takes over a WebSocket that leads to no service. Under `npm run dev` Vite tells the window over it what has been
   * edited; a built app needs none.
   */
  onSocket?(request: IncomingMessage, socket: Duplex, head: Buffer): void
}

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

/** The built app in its folder. Files below assets/ carry their hash in the name and never change. */
export const builtApp = (folder: string): AppFiles => ({
  async send({ headers }, response, { pathname }) {
    // Normalised while it is still absolute, a path with ".." in it can't lead out of the folder.
    const file = join(folder, normalize(decodeURIComponent(pathname === '/' ? '/index.html' : pathname)))
    const packed = /\bgzip\b/.test(String(headers['accept-encoding'])) ? await sizeOf(`${file}.gz`) : null
    const size = packed ?? (await sizeOf(file))
    if (size === null) return response.writeHead(404).end('Not found')
    response.writeHead(200, {
      'content-type': types[extname(file)] ?? 'application/octet-stream',
      'content-length': size,
      'cache-control': pathname.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      vary: 'accept-encoding',
      ...(packed !== null && { 'content-encoding': 'gzip' }),
    })
    pipeline(createReadStream(packed === null ? file : `${file}.gz`), response, () => {})
  },
})

const sizeOf = async (file: string) => {
  const facts = await stat(file).catch(() => null)
  return facts?.isFile() ? facts.size : null
}
