import { randomBytes } from 'node:crypto'
import type { ServerResponse } from 'node:http'
import { Config } from '../../src/common/config'

/** A table of the back office, on its page or in a file. */
export interface Figures {
  title: string
  columns: string[]
  rows: (string | number | null | undefined)[][]
}

const formats = {
  csv: { type: 'text/csv; charset=utf-8', write: asCsv },
  pdf: { type: 'application/pdf', write: asPdf },
}
export type Format = keyof typeof formats

const mostFiles = 100
const files = new Map<string, { type: string; content: Buffer }>()

/** Writes a report and gives its address, which nobody can guess: like a file store's, it asks for no log-in. */
export function keepFile(figures: Figures, format: Format): string {
  const path = `office/files/${randomBytes(18).toString('base64url')}.${format}`
  files.set(`/${path}`, { type: formats[format].type, content: formats[format].write(figures) })
  for (const oldest of [...files.keys()].slice(0, -mostFiles)) files.delete(oldest)
  return Config.baseUrlNest + path
}

export function sendFile(path: string, response: ServerResponse): void {
  const file = files.get(path)
  if (file) response.writeHead(200, { 'content-type': file.type }).end(file.content)
  else response.writeHead(404).end()
}

function asCsv({ columns, rows }: Figures): Buffer {
  // Guests choose their own names, and a spreadsheet would run one that reads like a formula.
  const cell = (value: unknown) =>
    `"${String(value ?? '')
      .replace(/^[=+\-@]/, "'$&")
      .replaceAll('"', '""')}"`
  return Buffer.from([columns, ...rows].map((row) => `${row.map(cell).join(',')}\r\n`).join(''))
}

/** One page of typewriter text, as long as the table needs. */
function asPdf({ title, columns, rows }: Figures): Buffer {
  const lineOf = (row: unknown[]) =>
    row
      .map((value) =>
        String(value ?? '')
          .slice(0, 24)
          .padEnd(25),
      )
      .join('')
  const lines = [title, '', lineOf(columns), ...rows.map(lineOf)]
  const height = Math.max(842, lines.length * 14 + 100)
  const shown = lines.map((line) => `(${line.replace(/[^ -~]/g, '?').replace(/[\\()]/g, '\\$&')}) '`)
  const text = `BT /F 9 Tf 14 TL 40 ${height - 40} Td\n${shown.join('\n')}\nET`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 ${height}] /Contents 4 0 R
       /Resources << /Font << /F 5 0 R >> >> >>`,
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Courier >>',
  ]
  let body = '%PDF-1.4\n'
  let places = '0000000000 65535 f \n'
  for (const [index, object] of objects.entries()) {
    places += `${String(body.length).padStart(10, '0')} 00000 n \n`
    body += `${index + 1} 0 obj\n${object}\nendobj\n`
  }
  const size = objects.length + 1
  const end = `xref\n0 ${size}\n${places}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`
  return Buffer.from(body + end)
}
