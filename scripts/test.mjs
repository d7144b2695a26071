import { spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { installMissing } from './install.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const reports = mkdtempSync(join(tmpdir(), 'corvana-test-'))
const count = { passed: 0, failed: 0 }

try {
  installMissing()
} catch (failure) {
  console.error(`\n${failure.message}`)
  process.exit(1)
}
check('layout', 'oxfmt/bin/oxfmt', ['-c', 'oxfmt.config.mjs', '--check'])
check('types', 'typescript/bin/tsc', ['--noEmit'])
check('lint', 'oxlint/bin/oxlint', ['-c', 'oxlint.config.mjs', '--deny-warnings'])
runTests('unit')
runTests('e2e')

rmSync(reports, { recursive: true })
console.log(`\n${count.passed} passed, ${count.failed} failed`)
process.exitCode = count.failed > 0 ? 1 : 0

function check(name, program, args) {
  console.log(`\n${name}`)
  count[runNode(program, args) === 0 ? 'passed' : 'failed'] += 1
}

function runTests(project) {
  console.log(`\n${project} tests`)
  const report = join(reports, `${project}.json`)
  const args = ['run', '--project', project, '--reporter=default', '--reporter=json']
  const status = runNode('vitest/vitest.mjs', [...args, `--outputFile.json=${report}`])
  const { numPassedTests, numFailedTests } = existsSync(report)
    ? JSON.parse(readFileSync(report, 'utf8'))
    : { numPassedTests: 0, numFailedTests: 0 }
  count.passed += numPassedTests
  // A run that can't begin, or a file that doesn't load, fails without a failed test.
  count.failed += status === 0 ? numFailedTests : Math.max(1, numFailedTests)
}

function runNode(program, args) {
  const path = join(root, 'node_modules', program)
  return spawnSync(process.execPath, [path, ...args], { cwd: root, stdio: 'inherit' }).status
}
