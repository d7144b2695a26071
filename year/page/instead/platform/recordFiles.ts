import type { RecordFile } from '../../../../src/platform/recordFiles'
import { machine } from '../../machine'

export * from '../../../../src/platform/recordFiles'

const never = new Promise<never>(() => {})

export async function openRecordFile(path: string): Promise<RecordFile> {
  const { files } = machine.disk
  const rows = files.get(path) ?? new Map<string, string>()
  files.set(path, rows)
  return {
    readAll: async () => [...rows].sort(([a], [b]) => (a < b ? -1 : 1)),
    async save(changes) {
      if (!machine.isOn()) return never
      for (const [key, pieces] of changes) {
        if (pieces) rows.set(key, [...pieces].join(''))
        else rows.delete(key)
      }
    },
    close() {},
  }
}

export const deleteRecordFile = async (path: string): Promise<void> => void machine.disk.files.delete(path)
export const copyRecordFile = async (): Promise<Blob> => new Blob([])
export const keepFilesForGood = async (): Promise<boolean> => true
