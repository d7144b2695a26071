import { isUtf8 } from 'node:buffer'

/**
 * A reply's "content-disposition" with the file's name in plain letters ("caf%C3%A9.csv"). Node.js spoils all others in
 * this header when it passes them on, and the browser then makes up a name.
 */
export function inPlainLetters(disposition: string): string {
  if (!beyondPlain.test(disposition)) return disposition
  const bytes = Buffer.from(disposition, 'latin1')
  const text = isUtf8(bytes) ? bytes.toString() : disposition
  const named = /filename\*/i.test(text) ? text : text.replace(fileName, (_, quoted, bare) => encoded(quoted ?? bare))
  return named.replace(new RegExp(beyondPlain, 'g'), '_')
}

const beyondPlain = /[^ -~]/
const fileName = /filename\s*=\s*(?:"((?:\\.|[^"\\])*)"|([^;]*))/i

const encoded = (name: string) => {
  const plain = encodeURIComponent(name.trim().replace(/\\(.)/g, '$1'))
  return `filename*=UTF-8''${plain.replace(/['()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`)}`
}
