import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { buildApp } from './build.mjs'
import { findBrowser } from './browser.mjs'
import { installMissing } from './install.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const reports = mkdtempSync(join(tmpdir(), 'corvana-test-'))
const count = { passed: 0, failed: 0 }

installMissing()
const browser = findBrowser()
check('types', 'typescript/bin/tsc', ['--noEmit'])
check('lint', 'oxlint/bin/oxlint', ['-c', 'oxlint.config.mjs', '--deny-warnings'])
runTests('unit')
runTests('e2e', { APP_DIR: buildApp(), BROWSER_PATH: browser })

rmSync(reports, { recursive: true })
console.log(`\n${count.passed} passed, ${count.failed} failed`)
process.exitCode = count.failed > 0 ? 1 : 0

function check(name, program, args) {
  console.log(`\n${name}`)
  count[runNode(program, args) === 0 ? 'passed' : 'failed'] += 1
}

function runTests(project, env = {}) {
  console.log(`\n${project} tests`)
  const report = join(reports, `${project}.json`)
  const args = ['run', '--project', project, '--passWithNoTests', '--reporter=default', '--reporter=json']
  const status = runNode('vitest/vitest.mjs', [...args, `--outputFile.json=${report}`], env)
  const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8'))
  count.passed += numPassedTests
  // A file that doesn't load fails the run without a failed test.
  count.failed += status === 0 ? numFailedTests : Math.max(1, numFailedTests)
}

function runNode(program, args, env) {
  const options = { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } }
  return spawnSync(process.execPath, [join(root, 'node_modules', program), ...args], options).status
}
