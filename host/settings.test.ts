import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { readHostOptions, readSettings } from './settings'

const dataDir = mkdtempSync(join(tmpdir(), 'corvana-settings-'))
const read = () => readSettings({ dataDir, backendPort: 8301 })
const write = (text: string) => writeFileSync(join(dataDir, 'settings.json'), text)

afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(dataDir, { recursive: true, force: true })
})

test('the environment comes before the file, and the file before the sample restaurant', () => {
  const sample = read()
  expect(sample).toMatchObject({ baseUrlNest: 'http://127.0.0.1:8301/', aboutUs: '' })
  write('{ "baseUrlPHP": "https://old.example", "sentryDSN": "https://file.example/1", "network": "on" }')
  vi.stubEnv('CORVANA_SENTRY_DSN', 'https://environment.example/1')
  vi.stubEnv('CORVANA_JWT_ENCRYPTION_KEY_IV', 'sixteen letters.')
  expect(read()).toEqual({
    ...sample,
    baseUrlPHP: 'https://old.example/',
    sentryDSN: 'https://environment.example/1',
    jwtEncryptionKeyIV: 'sixteen letters.',
  })
  expect(readHostOptions(dataDir)).toEqual({ network: 'on', bluetoothPrinters: '' })
})

test.each([
  ['', ['"off"', '"Off"', '"false"', '"no"', '"0"', 'false', '0', 'null', '""']],
  ['on', ['"on"', '"ON"', 'true', '"yes"', '1']],
  ['till.example', ['"till.example"', '"Till.Example"']],
  ['till', ['"till"']],
])('the network is "%s" by %j', (network, ways) => {
  read()
  for (const way of ways) {
    write(`{ "network": ${way} }`)
    expect([way, readHostOptions(dataDir).network]).toEqual([way, network])
  }
})

test.each(['disabled', 'wifi', 'localhost', '192.168.1.50:8300', 'http://192.168.1.50/', '192.168.1', '::1', 'till 1'])(
  'the network setting "%s" opens nothing, and is told',
  (network) => {
    read()
    write(JSON.stringify({ network }))
    expect(() => readHostOptions(dataDir)).toThrow(network)
  },
)

test('a misspelt setting or a broken file is told, not passed over', () => {
  read()
  write('{ "baseUrlNset": "https://api.example/" }')
  expect(read).toThrow('baseUrlNset')
  write('{ "baseUrlNest": ')
  expect(read).toThrow("settings.json can't be read")
  write('null')
  expect(read).toThrow('names and values')
  for (const value of ['api.example.com', 5, {}]) {
    write(JSON.stringify({ baseUrlNest: value }))
    expect(read).toThrow('"baseUrlNest" is no whole address')
  }
  write('\ufeff{ "aboutUs": null }')
  expect(read().aboutUs).toBe('')
})
