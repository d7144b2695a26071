import { log } from '../common/log'
import { loadPicture, type Pixels } from '../platform/canvas'

/** A logo never holds a bill up for longer than this. */
const PATIENCE = 3000
const WIDTH_IN_DOTS = 384

const loaded = new Map<string, Promise<Pixels>>()

/** The picture behind an address, fetched once; null when it can't be had now. */
export async function pictureOf(address: string): Promise<Pixels | null> {
  const picture = loaded.get(address) ?? loadPicture(address, WIDTH_IN_DOTS, PATIENCE)
  loaded.set(address, picture)
  try {
    return await picture
  } catch (cause) {
    loaded.delete(address)
    log('Image Logo Download Error :', cause)
    return null
  }
}
