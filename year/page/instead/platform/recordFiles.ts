import { fileOn, partsOf } from '../../../../src/platform/__mocks__/recordFiles'
import type { RecordFile } from '../../../../src/platform/recordFiles'
import { machine } from '../../machine'

export * from '../../../../src/platform/recordFiles'

const never = new Promise<never>(() => {})

export async function openRecordFile(path: string): Promise<RecordFile> {
  const file = fileOn(machine.disk.files, path)
  return { ...file, save: (...changes) => (machine.isOn() ? file.save(...changes) : never) }
}

export const deleteRecordFile = async (path: string): Promise<void> =>
  partsOf(path).forEach((part) => machine.disk.files.delete(part))
export const copyRecordFile = async (): Promise<Blob> => new Blob([])
export const keepFilesForGood = async (): Promise<boolean> => true
