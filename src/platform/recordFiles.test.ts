import 'fake-indexeddb/auto'
import { forceCloseDatabase } from 'fake-indexeddb'
import { expect, test, vi } from 'vitest'
import { closeRecordFiles, deleteRecordFile, listRecordFiles, openRecordFile } from './recordFiles'

const connections: IDBDatabase[] = []
const open = indexedDB.open.bind(indexedDB)
vi.spyOn(indexedDB, 'open').mockImplementation((...args) => {
  const request = open(...args)
  request.addEventListener('success', () => connections.push(request.result))
  return request
})
const cutConnections = () => connections.splice(0).forEach((connection) => forceCloseDatabase(connection as never))

test('what is written after the browser has cut the connection gets to the disk, until the file is closed', async () => {
  const file = await openRecordFile('evening')
  const save = (key: string) => file.save([[key, [key]]], { urgent: true })
  await save('before')
  cutConnections()
  await save('after')
  expect(await file.readAll()).toEqual([
    ['after', 'after'],
    ['before', 'before'],
  ])
  closeRecordFiles()
  await expect(save('too late')).rejects.toThrow()
})

test('a page whose data was cleared leaves no piece of it behind, which the next would take for the whole', async () => {
  const file = await openRecordFile('cleared')
  cutConnections()
  await deleteRecordFile('cleared')
  for (const urgent of [true, false]) await expect(file.save([['piece', ['x']]], { urgent })).rejects.toThrow()
  expect(await (await openRecordFile('cleared')).readAll()).toEqual([])
})

test('what is urgent waits for nothing else; both are listed as one file, and deleted with it', async () => {
  const file = await openRecordFile('busy')
  let isFinished = false
  const long = Array.from({ length: 200 }, () => 'x'.repeat(100_000))
  const saving = file.save([['long', long]], { urgent: false }).then(() => (isFinished = true))
  await file.save([['short', ['now']]], { urgent: true })
  expect(isFinished).toBe(false)
  await saving
  expect((await file.readAll()).map(([key]) => key)).toEqual(['long', 'short'])
  file.close()
  expect((await listRecordFiles()).filter((path) => path.startsWith('busy'))).toEqual(['busy'])
  await deleteRecordFile('busy')
  expect(await (await openRecordFile('busy')).readAll()).toEqual([])
})
