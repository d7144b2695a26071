import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { pipeline } from 'node:stream'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

/** Sends a file of the built app. Files below assets/ carry their hash in the name and never change. */
export async function sendAppFile(appDir: string, path: string, response: ServerResponse): Promise<void> {
  // Made absolute first, the path can't lead out of the folder.
  const file = join(appDir, normalize(decodeURIComponent(path === '/' ? '/index.html' : path)))
  const facts = await stat(file).catch(() => null)
  if (!facts?.isFile()) {
    response.writeHead(404).end('Not found')
    return
  }
  response.writeHead(200, {
    'content-type': types[extname(file)] ?? 'application/octet-stream',
    'content-length': facts.size,
    'cache-control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
  })
  pipeline(createReadStream(file), response, () => {})
}
