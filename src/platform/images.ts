import { Config } from '../common/config'
import { throughHost } from './host'

/** The address under which this window draws a picture of the image store. */
export function getCompleteImageUrl(
  folder: string | null | undefined,
  file: string | null | undefined,
): string | undefined {
  return folder == null || file == null ? undefined : throughHost(Config.cloudFront + folder + file)
}
