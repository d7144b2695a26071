import type { IncomingMessage } from 'node:http'
import { pipeline, type Readable } from 'node:stream'
import { createBrotliDecompress, createUnzip } from 'node:zlib'

const decoders = new Map([
  ['gzip', createUnzip],
  ['deflate', createUnzip],
  ['br', createBrotliDecompress],
])

/** A reply's content. A file store sends what it holds compressed as it is, whatever it was asked for. */
export function decoded(reply: IncomingMessage): Readable {
  const createDecoder = decoders.get(reply.headers['content-encoding']?.toLowerCase() ?? '')
  return createDecoder ? pipeline(reply, createDecoder(), () => {}) : reply
}
