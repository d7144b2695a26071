import { AppConstants } from '../../common/appConstants'
import { log } from '../../common/log'
import { fetchService } from '../../platform/host'
import type { Platform } from './platforms'

/** With the server's words about what it found. */
export type ImportOutcome = { isAccepted: true; message: string } | { isAccepted: false }

/**
 * Asks the server to fetch one order from the platform or, without an id, every new one; they arrive by sync.
 * The server may take long over it, so the request has no time limit, and it is never repeated.
 */
export async function requestImport(
  platform: Platform,
  restaurant_id: string | null | undefined,
  orderId: string | undefined,
  signal: AbortSignal,
): Promise<ImportOutcome> {
  try {
    const reply = await fetchService(AppConstants[platform.address], {
      method: 'POST',
      signal,
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ restaurant_id, [platform.idsField]: orderId && [orderId] }),
    })
    const { statusCode, data } = await reply.json()
    if (reply.ok && statusCode === 201) return { isAccepted: true, message: String(data?.message ?? '') }
  } catch (error) {
    if (!signal.aborted) log(`Orders could not be fetched from ${platform.name}`, error)
  }
  return { isAccepted: false }
}
