import { Config } from '../common/config'
import { throughHost } from './host'

/** The address under which this window draws a picture of the image store. */
export function getCompleteImageUrl(
  folder: string | null | undefined,
  file: string | null | undefined,
): string | undefined {
  // A deployment without an image store has no address to draw from.
  if (folder == null || file == null || !Config.cloudFront) return undefined
  return throughHost(Config.cloudFront + folder + file)
}

/** The same for a picture that comes with its whole address; the host passes on only to the image store. */
export const pictureAddress = (address: string): string =>
  Config.cloudFront && address.startsWith(Config.cloudFront) ? throughHost(address) : address
