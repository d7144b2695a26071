import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { resolve } from 'node:path'
import type { HostCalls } from '../src/common/hostCalls'
import { sendAppFile } from './appFiles'
import { createCapabilities } from './capabilities'
import { isEntry, runService } from './service'
import { readSettings } from './settings'

export interface HostOptions {
  port: number
  backendPort: number
  dataDir: string
  /** Folder of the built app. */
  appDir: string
}

/** The device host: serves the app to this machine's browser and does for it what a web page can't. */
export async function startHost(options: HostOptions) {
  const settings = readSettings(options)
  const capabilities = createCapabilities(options.dataDir)
  const server = createServer(async (request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://host')
    if (pathname === '/host/settings') sendJson(response, 200, settings)
    else if (pathname.startsWith('/host/call/')) await answerCall(capabilities, pathname.slice('/host/call/'.length), request, response)
    else await sendAppFile(options.appDir, pathname, response)
  })
  await new Promise<void>((listening, failed) => {
    server.once('error', failed).listen(options.port, '127.0.0.1', listening)
  })
  return {
    async close() {
      server.closeAllConnections()
      await new Promise((closed) => server.close(closed))
    },
  }
}

async function answerCall(
  capabilities: ReturnType<typeof createCapabilities>,
  name: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  if (!Object.hasOwn(capabilities, name)) return sendJson(response, 404, { code: 'unknown-call', message: name })
  try {
    const args = await readJson(request)
    const reply = await capabilities[name as keyof HostCalls](args as never)
    sendJson(response, 200, { reply })
  } catch (cause) {
    const { code = 'failed', message } = cause as NodeJS.ErrnoException
    sendJson(response, 500, { code, message })
  }
}

async function readJson(request: IncomingMessage) {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  return JSON.parse(Buffer.concat(chunks).toString())
}

function sendJson(response: ServerResponse, status: number, value: unknown): void {
  response.writeHead(status, { 'content-type': 'application/json', 'cache-control': 'no-store' })
  response.end(JSON.stringify(value))
}

if (isEntry(import.meta.url)) {
  const { PORT, BACKEND_PORT, DATA_DIR, APP_DIR } = process.env
  const port = Number(PORT ?? 8300)
  await runService(() =>
    startHost({
      port,
      backendPort: Number(BACKEND_PORT ?? port + 1),
      dataDir: resolve(DATA_DIR ?? 'data'),
      appDir: resolve(APP_DIR ?? 'dist'),
    }),
  )
}
