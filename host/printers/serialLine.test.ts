import { execFileSync, spawn } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { createPrinters } from './index'

/** `script` comes with every Debian; what it runs has a terminal of its own, and a terminal is a serial line. */
const hasScript = (() => {
  try {
    return execFileSync('script', ['--version']).includes('util-linux')
  } catch {
    return false
  }
})()

test.skipIf(!hasScript)('a Bluetooth printer on its serial line gets every byte as it is, and confirms', async () => {
  const terminal = spawn('script', ['-qfc', 'tty; exec sleep 60', '/dev/null'])
  onTestFinished(() => void terminal.kill())
  const line = await new Promise<string>((resolve) =>
    terminal.stdout.once('data', (text) => resolve(String(text).trim())),
  )
  const received: Buffer[] = []
  terminal.stdout.on('data', (bytes: Buffer) => {
    received.push(bytes)
    if (bytes.includes(Buffer.of(0x10, 0x04, 2))) terminal.stdin.write(Buffer.of(0x12))
    if (bytes.includes(Buffer.of(0x1d, 0x72, 1))) terminal.stdin.write(Buffer.of(0))
  })
  const printers = createPrinters({
    journal: join(mkdtempSync(join(tmpdir(), 'printers-')), 'printed'),
    bluetoothPrinters: `00:11:22:aa:bb:cc=${line}`,
    isPrinterAddress: () => true,
  })
  // More slips than this process has threads: each must give its own back.
  for (let slip = 0; slip < 6; slip++) {
    const bytes = Buffer.from(Array.from({ length: 256 }, (_, value) => value))
    await printers.print({ id: `${slip}`, address: '00-11-22-AA-BB-CC', bytes: bytes.toString('base64') })
    expect(printers.stateOf(`${slip}`)).toEqual({ printed: true })
    expect(Buffer.concat(received.splice(0)).includes(bytes)).toBe(true)
  }
})
