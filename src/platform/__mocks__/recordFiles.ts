/*
 * Keeps two maps of rows for each path, urgent and other, in the disk rather than the handle, so
 * handles on one path share them.
 */
import type { RecordFile } from '../recordFiles'

const disks = new Map<string, Map<string, string>>()

/** `recordFiles` in memory, for tests. What was saved is there after the next opening, as after a crash. */
export const openRecordFile = async (path: string): Promise<RecordFile> => fileOn(disks, path)

export function fileOn(disk: Map<string, Map<string, string>>, path: string): RecordFile {
  const [rest, urgentRows] = partsOf(path).map((part) => {
    const rows = disk.get(part) ?? new Map<string, string>()
    disk.set(part, rows)
    return rows
  })
  return {
    // Other rows come first, then urgent ones, each part sorted by key; a key saved both ways
    // appears twice.
    readAll: async () => [rest, urgentRows].flatMap((rows) => [...rows].sort(([a], [b]) => (a < b ? -1 : 1))),
    async save(changes, { urgent }) {
      const rows = urgent ? urgentRows : rest
      for (const [key, pieces] of changes) {
        // Pieces 'a' and 'b' become 'ab'; null deletes the key from this part only.
        if (pieces) rows.set(key, [...pieces].join(''))
        else rows.delete(key)
      }
    },
    close() {},
  }
}

/**
 * fileOn relies on this order: the second is the urgent part.
 */
export const partsOf = (path: string) => [path, `${path}/lasting`]

export const deleteRecordFile = async (path: string) => partsOf(path).forEach((part) => disks.delete(part))
export const copyRecordFile = async (path: string) =>
  new Blob((await fileOn(disks, path).readAll()).map((row) => `${JSON.stringify(row)}\n`))
export const keepFilesForGood = async () => true
