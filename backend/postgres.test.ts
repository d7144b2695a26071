import { execFileSync } from 'node:child_process'
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { freePorts } from '../e2e/system'
import { openPostgres } from './postgres'

test('a copy of the data folder that belongs to somebody else and is open to all starts as it was', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvana-postgres-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const port = await freePorts(1)
  const first = await openPostgres({ dataDir: join(folder, 'data'), port })
  await first.pool.query('create table kept as select 7 as number')
  await first.close()

  const dataDir = join(folder, 'copy')
  cpSync(join(folder, 'data'), dataDir, { recursive: true })
  execFileSync('chmod', ['-R', 'a+rwX', dataDir])
  const second = await openPostgres({ dataDir, port })
  onTestFinished(() => second.close())
  expect((await second.pool.query('select number from kept')).rows).toEqual([{ number: 7 }])
}, 60_000)
