/*
 * Runs the layout, type and lint checks and then both test projects, one after another, each in a
 * Node process of its own. `count` and `failures` gather the results of all steps, so one that
 * fails doesn't keep the later ones from running. The summary and the exit code are made from them
 * at the end.
 */
import { spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { installMissing } from './install.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const reports = mkdtempSync(join(tmpdir(), 'corvana-test-'))
const count = { passed: 0, failed: 0 }
// Told at the end, where they are seen even if only the last lines of a long output are kept.
const failures = []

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
for (const { name, message } of failures) console.log(`\nFAILED ${name}\n${firstLines(message)}`)
console.log(`\n${count.passed} passed, ${count.failed} failed`)
process.exitCode = count.failed > 0 ? 1 : 0

/**
 * Counts as one pass or one failure, however much the tool finds. Its stdout is piped, not
 * inherited, because it is needed twice: here and in the summary.
 */
function check(name, program, args) {
  console.log(`\n${name}`)
  const { status, stdout } = runNode(program, args, ['ignore', 'pipe', 'inherit'])
  console.log(stdout)
  count[status === 0 ? 'passed' : 'failed'] += 1
  if (status !== 0) failures.push({ name, message: stdout })
}

function runTests(project) {
  console.log(`\n${project} tests`)
  const report = join(reports, `${project}.json`)
  const args = ['run', '--project', project, '--reporter=default', '--reporter=json']
  const { status } = runNode('vitest/vitest.mjs', [...args, `--outputFile.json=${report}`])
  // A run that stops early may leave no report. It then counts no passes, and its status adds the
  // one failure below.
  const { numPassedTests, testResults } = existsSync(report)
    ? JSON.parse(readFileSync(report, 'utf8'))
    : { numPassedTests: 0, testResults: [] }
  const failed = testResults.flatMap(failuresOf)
  // A run can fail without a test that does: it can't begin, or something goes wrong beside the tests.
  if (status !== 0 && failed.length === 0) {
    failed.push({ name: `${project} tests`, message: 'No test failed, but the run did: see its output.' })
  }
  count.passed += numPassedTests
  count.failed += failed.length
  failures.push(...failed)
}

function failuresOf({ name: path, status, message, assertionResults }) {
  const file = relative(root, path)
  const failed = assertionResults
    .filter((test) => test.status === 'failed')
    .map((test) => ({ name: `${file}: ${test.fullName}`, message: test.failureMessages.join('\n') }))
  // A file that doesn't load has no tests.
  return status === 'failed' && failed.length === 0 ? [{ name: file, message }] : failed
}

/**
 * Drops stack lines inside packages before cutting to 12, so that the lines kept are mostly about
 * this code.
 */
function firstLines(message) {
  const lines = message.trim().split('\n')
  const ours = lines.filter((line) => !line.includes('/node_modules/'))
  // What the report calls a test's timeout.
  return ours.slice(0, 12).join('\n').replace('STACK_TRACE_ERROR', 'timed out')
}

/**
 * Without the endless `maxBuffer`, `spawnSync` would kill a tool whose piped output outgrows the
 * default limit.
 */
function runNode(program, args, stdio = 'inherit') {
  const path = join(root, 'node_modules', program)
  return spawnSync(process.execPath, [path, ...args], { cwd: root, stdio, encoding: 'utf8', maxBuffer: Infinity })
}
