import type { IncomingMessage } from 'node:http'
import { pipeline, type Readable } from 'node:stream'
import { createBrotliDecompress, createUnzip } from 'node:zlib'

const decoders = new Map([
  ['gzip', createUnzip],
  ['deflate', createUnzip],
  ['br', createBrotliDecompress],
])

/** A reply's content, unpacked. Some file stores send a file compressed, though they were asked not to. */
export function decoded(reply: IncomingMessage): Readable {
  const createDecoder = decoders.get(reply.headers['content-encoding']?.toLowerCase() ?? '')
  return createDecoder ? pipeline(reply, createDecoder(), () => {}) : reply
}
