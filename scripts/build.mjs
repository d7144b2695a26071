import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs'
import { join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const buildsKept = 8

/**
 * Builds the app when its sources changed, and returns the folder of the build. Each state of the sources has a
 * folder of its own, so a running system keeps its files while a newer one is built.
 */
export function buildApp() {
  const folder = join(root, 'dist', hashOfSources())
  if (existsSync(folder)) return folder
  console.log('Building the app ...')
  const draft = `${folder}.${process.pid}`
  const vite = join(root, 'node_modules/vite/bin/vite.js')
  const env = { ...process.env, NODE_ENV: 'production' }
  const options = { cwd: root, env, stdio: ['ignore', 'ignore', 'inherit'] }
  const { status } = spawnSync(process.execPath, [vite, 'build', '--outDir', draft, '--logLevel', 'error'], options)
  if (status !== 0) {
    rmSync(draft, { recursive: true, force: true })
    throw new Error('The app could not be built.')
  }
  if (existsSync(folder)) rmSync(draft, { recursive: true })
  else renameSync(draft, folder)
  removeOldBuilds()
  return folder
}

function hashOfSources() {
  const hash = createHash('sha256')
  const single = ['index.html', 'vite.config.ts', 'package-lock.json']
  for (const file of [...single, ...filesBelow('src'), ...filesBelow('public')]) {
    hash.update(`${file}\n`).update(readFileSync(join(root, file)))
  }
  return hash.digest('hex').slice(0, 12)
}

function filesBelow(folder) {
  if (!existsSync(join(root, folder))) return []
  return readdirSync(join(root, folder), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
    .map((entry) => relative(root, join(entry.parentPath ?? entry.path, entry.name)))
    .sort()
}

function removeOldBuilds() {
  const dist = join(root, 'dist')
  const builds = readdirSync(dist).map((name) => ({ path: join(dist, name), age: -statSync(join(dist, name)).mtimeMs }))
  for (const { path } of builds.sort((a, b) => a.age - b.age).slice(buildsKept)) rmSync(path, { recursive: true })
}

if (process.argv[1] === fileURLToPath(import.meta.url)) console.log(buildApp())
