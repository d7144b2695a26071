import { renameSync } from 'node:fs'

/** What Windows says as long as another program has the file open, or one in the folder. */
const heldOpen = ['EPERM', 'EACCES', 'EBUSY']

/**
 * Renames a file or folder, on Windows also a new one that a virus scanner still holds: it tries again for a while, and
 * everything else waits. The scripts use this before any package is installed.
 * @param {string} from
 * @param {string} to
 */
export function rename(from, to, patience = 30_000) {
  const end = Date.now() + patience
  for (;;) {
    try {
      return renameSync(from, to)
    } catch (error) {
      if (process.platform !== 'win32' || !heldOpen.includes(error.code) || Date.now() > end) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 20)
    }
  }
}
