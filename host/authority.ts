import { generateKeyPairSync, randomBytes } from 'node:crypto'
import { existsSync } from 'node:fs'
import { isIP } from 'node:net'
import forge from 'node-forge'
import { readOwnFile, writeOwnFile } from './ownFile'

const { asn1, pki } = forge
const years = 365 * 24 * 3600_000

interface Authority {
  address: string
  certificate: string
  key: string
}

/**
 * The restaurant's own certificate authority, which its tablets and phones trust once installed. It can vouch for
 * this one address only: whoever steals its key can't pose as any other site to the staff's phones.
 */
export function openAuthority(file: string, address: string): Authority {
  const known: Authority | null = existsSync(file) ? readOwnFile(file) : null
  if (known?.address === address) return known
  const { key, publicKey } = newKeys()
  const name = [{ name: 'commonName', value: `CorvanaPartner ${address}` }]
  const extensions = [
    { name: 'basicConstraints', cA: true, pathLenConstraint: 0, critical: true },
    { name: 'keyUsage', keyCertSign: true, cRLSign: true, critical: true },
    { name: 'subjectKeyIdentifier' },
    { id: '2.5.29.30', critical: true, value: onlyFor(address) },
  ]
  const certificate = certify({ publicKey, subject: name, issuer: name, lifetime: 20 * years, extensions, signer: key })
  const authority = { address, certificate, key }
  writeOwnFile(file, JSON.stringify(authority, null, 2))
  return authority
}

/** A fresh certificate for the host's HTTPS side. */
export function issueCertificate({ address, certificate, key: signer }: Authority): { cert: string; key: string } {
  const { key, publicKey } = newKeys()
  const extensions = [
    { name: 'basicConstraints', cA: false },
    { name: 'keyUsage', digitalSignature: true, keyEncipherment: true, critical: true },
    { name: 'extKeyUsage', serverAuth: true },
    { name: 'subjectAltName', altNames: [isIP(address) ? { type: 7, ip: address } : { type: 2, value: address }] },
  ]
  const issuer = pki.certificateFromPem(certificate).subject.attributes
  // No common name: GnuTLS would read it as a site's name, find that this authority may not vouch for that site, and
  // refuse the certificate.
  const subject = [{ name: 'organizationName', value: 'CorvanaPartner device host' }]
  // Phones refuse certificates that live longer than 825 days.
  return { cert: certify({ publicKey, subject, issuer, lifetime: 2 * years, extensions, signer }), key }
}

/** The authority's certificate as phones install it. */
export const installable = ({ certificate }: Authority): Buffer =>
  Buffer.from(asn1.toDer(pki.certificateToAsn1(pki.certificateFromPem(certificate))).getBytes(), 'binary')

function newKeys() {
  const { privateKey, publicKey } = generateKeyPairSync('rsa', {
    modulusLength: 2048,
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
    publicKeyEncoding: { type: 'spki', format: 'pem' },
  })
  return { key: privateKey, publicKey }
}

interface Claim {
  publicKey: string
  subject: forge.pki.CertificateField[]
  issuer: forge.pki.CertificateField[]
  lifetime: number
  extensions: object[]
  signer: string
}

function certify({ publicKey, subject, issuer, lifetime, extensions, signer }: Claim): string {
  const certificate = pki.createCertificate()
  certificate.publicKey = pki.publicKeyFromPem(publicKey)
  certificate.serialNumber = `01${randomBytes(15).toString('hex')}`
  // A day back: a device whose clock is slow would refuse a certificate that only begins to be valid.
  certificate.validity.notBefore = new Date(Date.now() - 24 * 3600_000)
  certificate.validity.notAfter = new Date(Date.now() + lifetime)
  certificate.setSubject(subject)
  certificate.setIssuer(issuer)
  certificate.setExtensions(extensions)
  certificate.sign(pki.privateKeyFromPem(signer), forge.md.sha256.create())
  return pki.certificateToPem(certificate)
}

/**
 * The names that the authority may vouch for: this one address. It could vouch for any name of a kind that isn't
 * listed, so the other kind is listed too, with a name that nobody has.
 */
function onlyFor(address: string) {
  const isNumeric = isIP(address) !== 0
  const site = isNumeric ? 'nobody.invalid' : address
  const octets = isNumeric ? address.split('.').map(Number) : [0, 0, 0, 0]
  const permitted = [
    element(asn1.Class.CONTEXT_SPECIFIC, 2, site),
    element(asn1.Class.CONTEXT_SPECIFIC, 7, String.fromCharCode(...octets, 255, 255, 255, 255)),
  ].map((name) => element(asn1.Class.UNIVERSAL, asn1.Type.SEQUENCE, [name]))
  return element(asn1.Class.UNIVERSAL, asn1.Type.SEQUENCE, [element(asn1.Class.CONTEXT_SPECIFIC, 0, permitted)])
}

const element = (kind: forge.asn1.Class, type: number, content: string | forge.asn1.Asn1[]) =>
  asn1.create(kind, type, Array.isArray(content), content)
