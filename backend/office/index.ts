/*
 * Serves the back office in two ways. sendOfficePage answers GET requests for the page, its
 * script, its style and stored reports, without looking at an account; the routes answer the
 * page's own calls for figures and news, for the restaurant of the account they are given.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { done, type Route } from '../router'
import { figuresOf, readBooks, samplesOf } from './figures'
import { sendFile } from './files'
import { waitForNews } from './news'

export { guestCallTables } from './news'

const parts: Record<string, [file: URL, type: string]> = {
  '/office/page.js': [new URL('./page.js', import.meta.url), 'text/javascript'],
  '/office/page.css': [new URL('./page.css', import.meta.url), 'text/css'],
}
const page = new URL('./page.html', import.meta.url)

/** A stand-in for the web back office: one page for all sections. False for what the services answer. */
export async function sendOfficePage({ url = '', method }: IncomingMessage, response: ServerResponse) {
  const path = url.split('?')[0]
  // The caller must go on with the request after false, since nothing has been written to the
  // response then; after true it is answered.
  if (method !== 'GET' || !path.startsWith('/office/') || path.startsWith('/office/api/')) return false
  if (path.startsWith('/office/files/')) return (sendFile(path, response), true)
  // Any other path gets the same HTML, because the page's script reads the section from the
  // address: /office/menu and /office/orders differ only in the browser.
  const [file, type] = parts[path] ?? [page, 'text/html']
  const content = await readFile(file)
  // Like most sites, it forbids framing and scripts from elsewhere.
  response.writeHead(200, {
    'content-type': `${type}; charset=utf-8`,
    'cache-control': 'no-cache',
    'x-frame-options': 'DENY',
    'content-security-policy': "default-src 'self'; frame-ancestors 'none'",
  })
  response.end(content)
  return true
}

export const routes: Route[] = [
  {
    method: 'GET',
    path: 'office/api/figures',
    async handle({ account, pool }) {
      const books = await readBooks(pool, account.restaurant_id)
      return done({ name: books.restaurant.name, figures: figuresOf(books), samples: samplesOf(books) })
    },
  },
  {
    method: 'GET',
    path: 'office/api/news',
    handle: async ({ account, query, pool }) => done(await waitForNews(pool, account.restaurant_id, query.after)),
  },
]
