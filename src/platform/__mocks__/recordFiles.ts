import type { RecordFile } from '../recordFiles'

const disks = new Map<string, Map<string, string>>()

/** `recordFiles` in memory, for tests. What was saved is there after the next opening, as after a crash. */
export async function openRecordFile(path: string): Promise<RecordFile> {
  const rows = disks.get(path) ?? new Map<string, string>()
  disks.set(path, rows)
  return {
    readAll: async () => [...rows].sort(([a], [b]) => (a < b ? -1 : 1)),
    async save(changes) {
      for (const [key, pieces] of changes) {
        if (pieces) rows.set(key, [...pieces].join(''))
        else rows.delete(key)
      }
    },
    close() {},
  }
}

export const deleteRecordFile = async (path: string) => void disks.delete(path)
export const copyRecordFile = async (path: string) =>
  new Blob([...(disks.get(path) ?? [])].map((row) => `${JSON.stringify(row)}\n`))
export const keepFilesForGood = async () => true
