import { deleteDB, openDB, type IDBPDatabase } from 'idb'

/** A key and its text. The text comes in pieces, which are made one after another as there is time. */
export type RowInPieces = readonly [key: string, pieces: Iterable<string> | null]

/** A file of texts under keys, on the device's disk. */
export interface RecordFile {
  /** Sorted by key, but what was urgent comes after all else. */
  readAll(): Promise<[key: string, text: string][]>
  /**
   * Writes all of the rows or none; null removes one. When this resolves, a power cut can't take them any more. What is
   * `urgent` lies apart from the rest and never waits for it: a row is replaced and removed only by a save of its own kind.
   * The rows may be gone through twice.
   */
  save(rows: Iterable<RowInPieces>, options: { urgent: boolean }): Promise<void>
  close(): void
}

const rowStore = 'rows'
/** After so many characters the window can draw and react; the transaction stays open meanwhile. */
const portion = 150_000
const openFiles = new Set<RecordFile>()

/** Browsers let one transaction after another write to a database, so what is urgent has one of its own. */
const urgentPart = (path: string) => path + urgentEnd
const urgentEnd = '/lasting'

export async function openRecordFile(path: string): Promise<RecordFile> {
  const [rest, urgent] = await Promise.all([path, urgentPart(path)].map(openDatabase))
  return {
    readAll: async () => (await Promise.all([rest.readAll(), urgent.readAll()])).flat(),
    save: (rows, options) => (options.urgent ? urgent : rest).save(rows, options),
    close() {
      rest.close()
      urgent.close()
    },
  }
}

async function openDatabase(path: string): Promise<RecordFile> {
  const connect = (isAgain = false) =>
    openDB(path, 1, {
      upgrade(created, _from, _to, transaction) {
        // The device's data may have been cleared meanwhile. What this page still has to save is but a piece, which the next
        // would take for all there is.
        if (!isAgain) return void created.createObjectStore(rowStore)
        transaction.done.catch(() => {})
        transaction.abort()
      },
      // Somebody wants to delete the file.
      blocking: () => file.close(),
    })
  let database = await connect()
  /** iOS cuts the connection of a page in the background, and the page lives on: then the work begins anew. */
  const connected = async <T>(work: (connection: IDBPDatabase) => Promise<T>): Promise<T> => {
    try {
      return await work(database)
    } catch (error) {
      if (!openFiles.has(file) || (error as Error).name === 'QuotaExceededError') throw error
      database.close()
      database = await connect(true)
      return work(database)
    }
  }
  const file: RecordFile = {
    readAll: () => connected(readRows),
    save: (rows) => connected((connection) => saveRows(connection, rows)),
    close() {
      openFiles.delete(file)
      database.close()
    },
  }
  openFiles.add(file)
  return file
}

async function readRows(database: IDBPDatabase): Promise<[key: string, text: string][]> {
  const { store } = database.transaction(rowStore)
  const [keys, texts] = await Promise.all([store.getAllKeys(), store.getAll()])
  return keys.map((key, index) => [key as string, texts[index]])
}

async function saveRows(database: IDBPDatabase, rows: Iterable<RowInPieces>): Promise<void> {
  const transaction = database.transaction(rowStore, 'readwrite', { durability: 'strict' })
  const { store } = transaction
  // Failures of single requests are ignored here, because the transaction reports them.
  const ignore = () => {}
  const write = async () => {
    let size = 0
    for (const [key, pieces] of rows) {
      let text = ''
      for (const piece of pieces ?? []) {
        text += piece
        size += piece.length
        if (size < portion) continue
        size = 0
        // IndexedDB ends a transaction that waits for anything but a request of its own. So a request is made to
        // keep it open.
        await store.getKey(key).catch(ignore)
      }
      void (pieces ? store.put(text, key) : store.delete(key)).catch(ignore)
    }
    transaction.commit()
  }
  await Promise.all([transaction.done, write()])
}

/** Closes all open files; nothing more is saved to them. */
export function closeRecordFiles(): void {
  for (const file of openFiles) file.close()
}

export const listRecordFiles = async (): Promise<string[]> =>
  (await indexedDB.databases()).flatMap(({ name }) => (name && !name.endsWith(urgentEnd) ? name : []))

/** What is urgent goes first: it must not be left alone if the page ends in between. */
export async function deleteRecordFile(path: string): Promise<void> {
  await deleteDB(urgentPart(path))
  await deleteDB(path)
}

/** The whole file as one, for sending it somewhere. */
export async function copyRecordFile(path: string): Promise<Blob> {
  const file = await openRecordFile(path)
  const rows = await file.readAll()
  file.close()
  return new Blob(
    rows.map((row) => `${JSON.stringify(row)}\n`),
    { type: 'application/octet-stream' },
  )
}

/** Asks the browser never to clear the device's data by itself. */
export async function keepFilesForGood(): Promise<boolean> {
  return (await navigator.storage?.persisted()) || (await navigator.storage?.persist()) || false
}
