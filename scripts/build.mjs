import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { rename } from '../host/rename.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const buildsKept = 16

const builds = {
  app: { config: 'vite.config.ts', sources: ['index.html', 'src', 'public'] },
  programs: { config: 'vite.programs.config.ts', sources: ['src', 'host', 'backend'] },
}

/**
 * Builds the app, or the programs behind it, when the sources changed, and returns the folder of the build. Each state
 * of the sources has a folder of its own, so a running system keeps its files while a newer one is built.
 */
export function build(name) {
  const { config, sources } = builds[name]
  const folder = join(root, 'dist', `${name}-${hashOf([config, 'package-lock.json', ...sources])}`)
  if (existsSync(folder)) return folder
  console.log(`Building the ${name} ...`)
  const draft = `${folder}.${process.pid}`
  const vite = join(root, 'node_modules/vite/bin/vite.js')
  // Builds side by side don't disturb each other: each writes to a folder of its own.
  const args = [vite, 'build', '--config', config, '--outDir', draft, '--logLevel', 'error', '--bypass-lock']
  const env = { ...process.env, NODE_ENV: 'production' }
  const { status } = spawnSync(process.execPath, args, { cwd: root, env, stdio: ['ignore', 'ignore', 'inherit'] })
  if (status !== 0) {
    rmSync(draft, { recursive: true, force: true, maxRetries: 5 })
    // Vite takes what follows such a sign for a question.
    const advice = /[#?]/.test(root) ? ` Move CorvanaPartner to a folder without "#" or "?" in its path: ${root}` : ''
    throw new Error(`The ${name} could not be built.${advice}`)
  }
  if (existsSync(folder)) rmSync(draft, { recursive: true, maxRetries: 5 })
  else rename(draft, folder)
  removeOldBuilds()
  return folder
}

function hashOf(paths) {
  const hash = createHash('sha256')
  for (const file of paths.flatMap(filesAt)) hash.update(`${file}\n`).update(readFileSync(join(root, file)))
  return hash.digest('hex').slice(0, 12)
}

function filesAt(path) {
  if (!existsSync(join(root, path))) return []
  if (statSync(join(root, path)).isFile()) return [path]
  return readdirSync(join(root, path), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !/\.test\.tsx?$/.test(entry.name))
    .map((entry) => relative(root, join(entry.parentPath ?? entry.path, entry.name)))
    .sort()
}

function removeOldBuilds() {
  const dist = join(root, 'dist')
  const folders = readdirSync(dist).map((name) => join(dist, name))
  const newestFirst = folders.map((path) => ({ path, time: statSync(path).mtimeMs })).sort((a, b) => b.time - a.time)
  for (const { path } of newestFirst.slice(buildsKept)) rmSync(path, { recursive: true, force: true, maxRetries: 5 })
}

if (process.argv[1] === fileURLToPath(import.meta.url)) for (const name of Object.keys(builds)) console.log(build(name))
