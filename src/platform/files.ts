import { fetchHost, HostError } from './host'

const keptFor = 10 * 60_000

/** Fetches a file through the host, because the file's server refuses requests from this window's address. */
export async function fetchFile(address: string): Promise<Blob> {
  const response = await fetchHost('/host/download', { method: 'POST', body: address })
  if (response.ok) return response.blob()
  const { code, message } = await response.json()
  throw new HostError(code, message)
}

/**
 * Saves a file among the device's downloads, from where the system opens it; a PDF also opens at once. Nothing else
 * is shown by this window: a file that holds a page would run as part of the app.
 */
export function saveAndOpenFile(content: Blob, name: string): void {
  const isPdf = /\.pdf$/i.test(name)
  const type = isPdf ? 'application/pdf' : 'application/octet-stream'
  const href = URL.createObjectURL(new Blob([content], { type }))
  Object.assign(document.createElement('a'), { href, download: name }).click()
  if (isPdf && navigator.pdfViewerEnabled) window.open(href, '_blank', 'noopener')
  setTimeout(() => URL.revokeObjectURL(href), keptFor)
}
