import type { IncomingHttpHeaders } from 'node:http'
import { bridgePaths } from '../../src/common/backOffice'

/** The two addresses under which one kind of device knows the host. */
export interface Origins {
  app: string
  office: string
}

/** Puts the bridge before everything that the page runs; never before the doctype, which would change its layout. */
export function withBridge(html: string, policy: string, { app }: Origins): string {
  const nonce = /'nonce-([\w+/=-]+)'/.exec(policy)?.[1]
  const script = `<script src="${bridgePaths.script}" data-app="${app}"${nonce ? ` nonce="${nonce}"` : ''}></script>`
  const opening = /^(?:\xef\xbb\xbf)?(?:\s|<!--[^]*?-->|<!doctype[^>]*>|<html[^>]*>|<head(?:\s[^>]*)?>)*/i
  return html.replace(opening, (start) => start + script)
}

/** Stands in the frame while the back office can't be reached, and tells the app so. */
export const unreachablePage = ({ app }: Origins) =>
  `<!doctype html><script src="${bridgePaths.script}" data-app="${app}" data-unreachable></script>`

/** The page's own policy stays, but that the bridge may run, and that the app may frame it and nobody else. */
export function framedPolicy(policy: string, { app, office }: Origins): string {
  const bridge = office + bridgePaths.script
  const allowBridge = (rule: string) =>
    /^(default|script)-src(-elem)?\b(?!-)/i.test(rule) ? `${rule.replace("'none'", '')} ${bridge}` : rule
  const kept = policy.split(',').map((one) =>
    one.split(';').map((rule) => rule.trim()).filter((rule) => rule && !/^frame-ancestors\b/i.test(rule)),
  )
  const policies = [...kept.map((rules) => rules.map(allowBridge).join('; ')), `frame-ancestors 'self' ${app}`]
  return policies.filter(Boolean).join(', ')
}

/** All ports of a machine share their cookies; those with this in their name are the host's own. */
const isHostCookie = (cookie: string) => /corvana-(device|office)/i.test(cookie.split(';')[0])

export const pageCookies = ({ cookie = '' }: IncomingHttpHeaders) =>
  cookie.split(/; */).filter((one) => !isHostCookie(one)).join('; ')

/** The back office's cookies become cookies of this address. */
export const cookiesToSet = (headers: IncomingHttpHeaders) =>
  (headers['set-cookie'] ?? []).filter((one) => !isHostCookie(one)).map((one) => one.replace(/; *domain=[^;]*/gi, ''))
