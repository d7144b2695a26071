import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { DocketTag, PrinterTrouble } from '../../src/common/hostCalls'
import { readOwnFile, removeOwnFile, timeOfMaking, timeToNote, writeOwnFile } from '../ownFile'
import { isTrue, optionalNumber, readAs, slipId, tagShape, text, trouble, type Shape } from './readSlip'

/** A docket that the kitchen doesn't have yet, or a change to a dish that it may have to read once more. */
export interface Docket {
  readonly id: string
  tag: DocketTag
  /** Where its counter prints now. */
  address: string
  /** In base64. */
  bytes: string
  /** When it stops waiting for its printer. */
  until: number
  sendings: number
  /** Some of it may be on paper, or the kitchen has been told in person. */
  wasSent: boolean
  /** Its counter knows of the change that it tells, until a docket comes that doesn't. */
  isRead: boolean
  /** Set once it is staff's to deal with. */
  lost: { trouble: PrinterTrouble; since: number } | null
}

/**
 * Keeps each docket that waits in a file of its own: one more costs the same however many there are. The files' numbers
 * are the dockets' order.
 */
export function openDocketFiles(folder: string) {
  const numbers = existsSync(folder) ? readdirSync(folder).map(Number).filter(Boolean) : []
  let last = Math.max(0, ...numbers)
  const files = new Map<string, string>()

  /** A full disk is no reason to keep a docket from the kitchen. */
  function note(docket: Docket) {
    const file = files.get(docket.id) ?? join(folder, `${++last}`)
    files.set(docket.id, file)
    try {
      const notedAt = Date.now()
      mkdirSync(folder, { recursive: true })
      writeOwnFile(file, JSON.stringify({ ...docket, notedAt }))
    } catch (error) {
      console.error('A docket that waits was not noted:', error)
    }
  }

  function remove({ id }: Docket) {
    const file = files.get(id)
    files.delete(id)
    try {
      if (file) removeOwnFile(file)
    } catch (error) {
      console.error('The file of a docket that waits no more was not removed:', error)
    }
  }

  const waiting = numbers
    .toSorted((one, other) => one - other)
    .flatMap((number) => {
      const file = join(folder, `${number}`)
      const dockets = readDockets(file)
      for (const { id } of dockets) files.set(id, file)
      return dockets
    })
  // Earlier versions kept all of them in one.
  const common = `${folder}.json`
  if (existsSync(common)) {
    waiting.push(...readDockets(common))
    waiting.forEach(note)
    removeOwnFile(common)
  }
  return { waiting, note, remove }
}

interface Noted extends Docket {
  notedAt: number | undefined
}

const docketShape: Shape<Noted> = {
  id: slipId,
  tag: (value) => readAs(tagShape, value),
  address: text,
  bytes: text,
  until: (value) => optionalNumber(value) ?? 0,
  sendings: (value) => optionalNumber(value) ?? 0,
  wasSent: isTrue,
  isRead: isTrue,
  lost: (value) => (value ? readAs(lostShape, value) : null),
  notedAt: optionalNumber,
}
const lostShape: Shape<NonNullable<Docket['lost']>> = { trouble, since: (value) => optionalNumber(value) ?? 0 }

/**
 * A damaged file costs only what is in it. What waited when a copy of it was made may have been printed before the copy
 * was put back.
 */
function readDockets(file: string): Docket[] {
  try {
    const madeAt = timeOfMaking(file)
    return [readOwnFile(file)].flat().flatMap((stored) => {
      const { notedAt = madeAt, ...docket } = readAs(docketShape, stored)
      const wasSent = docket.wasSent || madeAt - notedAt > timeToNote
      return docket.id && docket.bytes ? { ...docket, wasSent } : []
    })
  } catch (error) {
    console.error(error)
    return []
  }
}
