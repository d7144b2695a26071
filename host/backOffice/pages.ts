import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { IncomingHttpHeaders } from 'node:http'
import { bridgePaths } from '../../src/common/backOffice'

/** The two addresses under which one kind of device knows the host. */
export interface Origins {
  app: string
  office: string
}

export const bridge = readFileSync(new URL('./bridge.js', import.meta.url))
const bridgeHash = `sha256-${createHash('sha256').update(bridge).digest('base64')}`

/** A policy with 'strict-dynamic' ignores addresses: a script gets in by a nonce or a hash only. */
const isStrict = (policy: string) => policy.includes("'strict-dynamic'")

/** Puts the bridge before everything that the page runs; never before the doctype, which would change its layout. */
export function withBridge(html: string, status: number, policy: string, origins: Origins): string {
  const nonce = /'nonce-([\w+/=-]+)'/.exec(policy)?.[1]
  const permit = nonce ? ` nonce="${nonce}"` : isStrict(policy) ? ` integrity="${bridgeHash}"` : ''
  const opening = /^(?:\xef\xbb\xbf)?(?:\s|<!--[^]*?-->|<!doctype[^>]*>|<html[^>]*>|<head(?:\s[^>]*)?>)*/i
  return html.replace(opening, (start) => start + bridgeTag(status, origins, permit))
}

/** Stands in the frame while the back office can't be reached. The bridge in it tells the app so. */
export const unreachablePage = (origins: Origins) => `<!doctype html>${bridgeTag(0, origins)}`

const bridgeTag = (status: number, { app }: Origins, permit = '') =>
  `<script src="${bridgePaths.script}" data-app="${app}" data-status="${status}"${permit}></script>`

/** Keeps the page's own policy, with two changes: the bridge may run, and the app alone may frame the page. */
export function framedPolicy(policy: string, { app, office }: Origins): string {
  const sourceIn = (rule: string) => (isStrict(rule) ? `'${bridgeHash}'` : office + bridgePaths.script)
  const allowBridge = (rule: string) =>
    /^(default|script)-src(-elem)?\b(?!-)/i.test(rule) ? `${rule.replace("'none'", '')} ${sourceIn(rule)}` : rule
  const kept = policy.split(',').map((one) =>
    one
      .split(';')
      .map((rule) => rule.trim())
      .filter((rule) => rule && !/^frame-ancestors\b/i.test(rule)),
  )
  const policies = [...kept.map((rules) => rules.map(allowBridge).join('; ')), `frame-ancestors 'self' ${app}`]
  return policies.filter(Boolean).join(', ')
}

/** All ports of a machine share their cookies; those with this in their name are the host's own. */
const isHostCookie = (cookie: string) => /corvana-(device|office)/i.test(cookie.split(';')[0])

/** Web servers refuse longer headers. */
const longestCookies = 8000

/**
 * The cookies for the back office's server: the newest that fit. If a page has set too many, the server would refuse
 * all further requests, those that could delete them included.
 */
export function pageCookies({ cookie = '' }: IncomingHttpHeaders): string {
  const cookies = cookie.split(/; */).filter((one) => !isHostCookie(one))
  let length = 0
  const tooMany = cookies.findLastIndex((one) => (length += one.length + '; '.length) > longestCookies)
  return cookies.slice(tooMany + 1).join('; ')
}

/** Without their domain, cookies of the back office's server belong to the host's address, where the page now is. */
export const cookiesToSet = (headers: IncomingHttpHeaders) =>
  (headers['set-cookie'] ?? []).filter((one) => !isHostCookie(one)).map((one) => one.replace(/; *domain=[^;]*/gi, ''))
