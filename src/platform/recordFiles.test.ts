import 'fake-indexeddb/auto'
import { forceCloseDatabase } from 'fake-indexeddb'
import { expect, test, vi } from 'vitest'
import { closeRecordFiles, openRecordFile } from './recordFiles'

test('what is written after the browser has cut the connection gets to the disk, until the file is closed', async () => {
  const connections: IDBDatabase[] = []
  const open = indexedDB.open.bind(indexedDB)
  vi.spyOn(indexedDB, 'open').mockImplementation((...args) => {
    const request = open(...args)
    request.addEventListener('success', () => connections.push(request.result))
    return request
  })
  const file = await openRecordFile('evening')
  const save = (key: string) => file.save([[key, [key]]], { last: true })
  await save('before')
  forceCloseDatabase(connections[0] as never)
  await save('after')
  expect(await file.readAll()).toEqual([
    ['after', 'after'],
    ['before', 'before'],
  ])
  closeRecordFiles()
  await expect(save('too late')).rejects.toThrow()
})
