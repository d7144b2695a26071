/*
 * Has a new authority issue a certificate, then reads it with Node's own parser.
 */
import { X509Certificate } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { issueCertificate, openAuthority } from './authority'

test('the certificate names one site by an address, and none by a common name', () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvana-authority-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The folder is new and holds no network.json, so openAuthority creates an authority for this
  // address instead of returning a stored one.
  const { cert } = issueCertificate(openAuthority(join(folder, 'network.json'), '192.168.1.20'))
  const { subject, subjectAltName } = new X509Certificate(cert)
  expect([subjectAltName, subject]).toEqual(['IP Address:192.168.1.20', expect.not.stringContaining('CN=')])
})
