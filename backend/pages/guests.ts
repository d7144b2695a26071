/*
 * Answers GET requests at or below `/guest` with a fixed page that links to the page of trials. On
 * false nothing has been written, so the caller can still answer the request.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'

/** Where the codes on the sample restaurants' slips lead: the guests' own app is a service that the settings name. */
export function sendGuestPage({ url = '', method }: IncomingMessage, response: ServerResponse): boolean {
  if (method !== 'GET' || !/^\/guest(\/|$)/.test(url)) return false
  // `/guest/payments/abc` gets the words about the bill. One of two fixed texts goes into the
  // HTML, so no part of the address needs escaping.
  const errand = url.startsWith('/guest/payments/') ? 'see their bill and pay it' : 'see the menu and order'
  response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
  response.end(`<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width">
    <title>For guests</title>
    <style>
      body { max-width: 480px; margin: 20vh auto 0; padding: 0 20px; font: 18px/1.5 system-ui, sans-serif;
        color: #23303d; background: #f5f7fb; }
      p + p { font-size: 16px; color: #5a6b7b; }
      a { color: #1f6f8b; }
    </style>
  </head>
  <p>Here guests would ${errand}, in an app of their own.</p>
  <p>The sample restaurants have none: play their guests on <a href="/trials">the page of trials</a>.</p>
</html>`)
  return true
}
