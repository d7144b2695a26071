import { JITSU_EVENTS, jitsuFailure } from '../analytics'
import { PrintConstants } from '../common/printConstants'
import { loadPicture, type Pixels } from '../platform/canvas'
import { reportFailure } from '../platform/reportFailure'
import { after } from '../platform/timers'
import { dotsPerColumn } from './escpos/encodeMarkup'

/** A logo never holds a bill up for longer than this. */
const patience = 3000
const tryAgainAfter = 60_000
/** Logos fit on the narrower paper too. */
const widthInDots = PrintConstants.PRINTING_SIZE_58_MM * dotsPerColumn

const loaded = new Map<string, Promise<Pixels | null>>()

/** The picture behind an address, fetched once; null while it can't be had. */
export function pictureOf(address: string): Promise<Pixels | null> {
  const picture = loaded.get(address) ?? load(address)
  loaded.set(address, picture)
  return picture
}

async function load(address: string): Promise<Pixels | null> {
  try {
    return await loadPicture(address, widthInDots, patience)
  } catch (cause) {
    reportFailure('Image Logo Download Error :', cause)
    jitsuFailure(JITSU_EVENTS.DOWNLOAD_IMAGE, cause)
    // For a minute the next slips print without the picture, instead of each waiting for it.
    after(tryAgainAfter, () => loaded.delete(address))
    return null
  }
}
