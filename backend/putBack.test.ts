import { execSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { freePorts } from '../e2e/system'
import { startBackend } from './main'
import { addPrintEvent } from './services/printEvents'

const control = 'data/postgres/cluster/global/pg_control'

test('what waited for its printer may be on paper once a copy of the data is put back, and only then', async () => {
  const cwd = mkdtempSync(join(tmpdir(), 'put-back-'))
  const port = await freePorts(10)
  const start = () => startBackend({ port, printerPort: port + 2, dataDir: join(cwd, 'data') })
  let backend = await start()
  onTestFinished(async () => {
    await backend.close()
    rmSync(cwd, { recursive: true })
  })
  const mayBePrintedAfter = async (command: string) => {
    const event = { restaurant_id: '1201', printer_id: 'master' } as Parameters<typeof addPrintEvent>[1]
    const id = await addPrintEvent(backend.pool, event)
    await backend.close()
    execSync(command, { cwd })
    backend = await start()
    const { rows } = await backend.pool.query('select event from print_events where printing_id = $1', [id])
    return rows[0].event.may_be_printed === true
  }
  for (const ordinary of [
    'true',
    'cp -a data copy; mv data old; mv old data',
    'chown -R $(id -u) data; chmod -R a+rwX data',
  ])
    expect(await mayBePrintedAfter(ordinary), ordinary).toBe(false)
  for (const restore of [
    'rm -r copy; cp -a data copy; rm -r data; mv copy data',
    'tar cf copy data; rm -r data; tar xf copy',
    // As rsync does it in a folder that is still there.
    `cp -a ${control} new; mv new ${control}`,
  ])
    expect(await mayBePrintedAfter(restore), restore).toBe(true)
})
