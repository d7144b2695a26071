/*
 * Tries out the start of PostgreSQL with real servers in a temporary folder, and the linking of
 * its libraries with a made-up folder tree. The steps of the first test build on one another: the
 * original must keep running while its copy is started beside it, and must be closed before the
 * copy can take over its port.
 */
import { execFileSync } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { freePorts } from '../e2e/system'
import { applySettings } from '../src/common/config'
import { expectOwnKeys, keyTable } from './keys'
import { openPostgres } from './postgres'
import { linkLibraries } from './postgres/programs'

const isWindows = process.platform === 'win32'

test('a copy of the data folder starts beside the original, whatever its owner and modes, but not without its keys', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvana-postgres-'))
  onTestFinished(() => rmSync(folder, { recursive: true, maxRetries: 10 }))
  // The test uses `port` and `port + 1`, so both have to be free.
  const port = await freePorts(2)
  const first = await openPostgres({ dataDir: join(folder, 'data'), port })
  // What a till shows as stored outlives a power cut.
  expect((await first.pool.query('show synchronous_commit')).rows).toEqual([{ synchronous_commit: 'on' }])
  await first.pool.query('create table kept as select 7 as number')
  // The checkpoint writes the new table into the data files, which are then copied from under the
  // running server.
  await first.pool.query('checkpoint')

  const dataDir = join(folder, 'copy')
  cpSync(join(folder, 'data'), dataDir, { recursive: true })
  // The original still holds this port, and the copy must not take that server for its own.
  await expect(openPostgres({ dataDir, port })).rejects.toThrow(`Port ${port} is taken`)
  const beside = await openPostgres({ dataDir, port: port + 1 })
  await beside.pool.query('update kept set number = 8')
  await beside.close()

  // After a power cut the old server's number may belong to any program, another folder's PostgreSQL among them.
  const pidFile = 'postgres/cluster/postmaster.pid'
  const [server, ...rest] = readFileSync(join(folder, 'data', pidFile), 'utf8').split('\n')
  // The port is on the fourth line of the file, hence the third of the rest. Now the file names
  // the port at which the copy is to start.
  rest[2] = `${port + 1}`
  // Both numbers belong to living processes: the parent of this one, and the original server,
  // which is closed after the loop.
  for (const pid of [process.ppid, server]) {
    writeFileSync(join(dataDir, pidFile), [pid, ...rest].join('\n'))
    await (await openPostgres({ dataDir, port: port + 1 })).close()
  }
  // The copy was set to 8, so a 7 shows that the original is still running on data of its own.
  expect((await first.pool.query('select number from kept')).rows).toEqual([{ number: 7 }])
  await first.close()
  // PostgreSQL refuses a data folder that others may write to, so the start has to put the modes
  // right.
  if (!isWindows) execFileSync('chmod', ['-R', 'a+rwX', dataDir])
  const second = await openPostgres({ dataDir, port })
  // These hooks run in reverse order, so the server stops before its folder is removed.
  onTestFinished(() => second.close())
  expect((await second.pool.query('select number from kept')).rows).toEqual([{ number: 8 }])

  applySettings({ jwtEncryptionKey: 'of the first start' })
  await second.pool.query(keyTable)
  // Two starts with the same key must pass before the changed key is refused.
  for (let start = 0; start < 2; start++) await expectOwnKeys(second.pool)
  applySettings({ jwtEncryptionKey: 'made anew' })
  await expect(expectOwnKeys(second.pool)).rejects.toThrow('secrets.json')
})

// The package for Windows needs no links.
test.skipIf(isWindows)('the libraries get the links that npm has left out, or the start says which one fails', () => {
  const home = mkdtempSync(join(tmpdir(), 'corvana-libraries-'))
  onTestFinished(() => rmSync(home, { recursive: true }))
  mkdirSync(join(home, 'native/lib'), { recursive: true })
  writeFileSync(join(home, 'native/lib/libz.1.3.2.dylib'), 'z')
  const expectLinks = (...targets: string[]) => {
    const links = targets.map((target) => ({ source: 'native/lib/libz.1.3.2.dylib', target }))
    writeFileSync(join(home, 'native/pg-symlinks.json'), JSON.stringify(links))
    linkLibraries(home)
    for (const target of targets) expect(readFileSync(join(home, target), 'utf8')).toBe('z')
  }
  expectLinks('native/lib/libz.1.dylib')
  // The first link exists by now, so linking must cope with a repeated run.
  expectLinks('native/lib/libz.1.dylib', 'native/lib/libz.dylib')
  // The folder `native/gone` does not exist, so the link cannot be made, and the error has to name
  // it.
  expect(() => expectLinks('native/gone/libz.dylib')).toThrow('native/gone/libz.dylib')
})
