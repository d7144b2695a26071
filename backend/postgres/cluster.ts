import { execFile, spawnSync } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import {
  chmodSync,
  chownSync,
  existsSync,
  lstatSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { promisify } from 'node:util'
import pg from 'pg'
import { rename } from '../../host/rename.mjs'
import { takenPort } from '../../host/service'
import { reachablePrograms } from './programs'

/** The cluster in the data folder. It outlives a back end that was killed, and the next one takes it over. */
export class LocalServer {
  private readonly cluster: string
  private readonly owner: { uid: number; gid: number } | undefined

  constructor(
    private readonly home: string,
    private programs: string,
  ) {
    this.cluster = join(home, 'cluster')
    this.owner = process.getuid?.() === 0 ? ordinaryUser() : undefined
  }

  /** By a file that each run of PostgreSQL writes into and none makes anew: even rsync replaces it by that of a copy. */
  get place(): string {
    const { ino, birthtimeMs, ctimeMs } = statSync(join(this.cluster, 'global/pg_control'))
    // Where nobody knows when a file was made, Node.js may tell when it was last touched.
    const madeAt = birthtimeMs === ctimeMs ? 0 : Math.floor(birthtimeMs / 1000)
    return `${ino}/${madeAt}`
  }

  async prepare(): Promise<void> {
    if (this.owner) this.programs = reachablePrograms(this.programs, this.owner)
    if (existsSync(this.cluster)) return

    rmSync(this.home, { recursive: true, force: true })
    const unfinished = join(this.home, 'unfinished')
    const password = join(this.home, 'password')
    mkdirSync(unfinished, { recursive: true, mode: 0o700 })
    writeFileSync(password, randomBytes(24).toString('hex'), { mode: 0o600 })
    if (this.owner) {
      for (const path of [this.home, unfinished, password]) chownSync(path, this.owner.uid, this.owner.gid)
    }

    const passwordFile = `--pwfile=${this.pathFrom(unfinished)}/../password`
    const settings = ['--username=postgres', '--auth=scram-sha-256', '--encoding=UTF8', '--locale=C']
    await this.run('initdb', [passwordFile, ...settings], unfinished).catch((cause) => {
      throw this.explain(cause)
    })
    rename(unfinished, this.cluster)
  }

  /** The address of a server that already runs on this cluster. After a power cut only its pid file is left. */
  async findRunning(): Promise<string | null> {
    const pidFile = join(this.cluster, 'postmaster.pid')
    if (!existsSync(pidFile)) return null
    const [pid, , , port] = readFileSync(pidFile, 'utf8').split('\n')
    const url = this.urlAt(Number(port))
    for (let attempt = 0; attempt < 300; attempt++) {
      // Another program may have the port by now, and never answer.
      const client = new pg.Client({ connectionString: url, connectionTimeoutMillis: 10_000 }).on('error', () => {})
      try {
        await client.connect()
        const isOwn = await this.isServedBy(client)
        await client.end()
        if (isOwn) return url
        rmSync(pidFile)
        return null
      } catch (error) {
        const isBusy = busyStates.includes((error as { code?: string }).code ?? '')
        if (!isBusy) break
        await pause(100)
      }
    }
    // PostgreSQL clears a dead server's file away itself, unless the number has gone to another program since.
    if (isOtherProgram(Number(pid), Number(port))) rmSync(pidFile, { force: true })
    return null
  }

  /**
   * False for the server of another folder. A copy that was made while the system ran names that server as its own, and
   * would write into the original's records.
   */
  private async isServedBy(client: pg.Client): Promise<boolean> {
    const mark = `mark-${randomBytes(8).toString('hex')}`
    writeFileSync(join(this.cluster, mark), '')
    try {
      const { rows } = await client.query('select (pg_stat_file($1, true)).size as size', [mark])
      return rows[0].size !== null
    } finally {
      rmSync(join(this.cluster, mark))
    }
  }

  async start(port: number): Promise<string> {
    reclaim(this.home, this.owner)
    // Read before the server runs: half a copy may lack the password, and the server would be left without a master.
    const url = this.urlAt(port)
    const always = '-c listen_addresses=127.0.0.1 -c unix_socket_directories= -c jit=off'
    const settings = `-p ${port} ${always} -c wal_sync_method=${syncMethod}`
    // Not in the cluster: after a power cut PostgreSQL opens all that lies there, and on Windows waits for its own log.
    const log = join(this.home, 'server.log')
    rmSync(join(this.cluster, 'server.log'), { force: true })
    const start = ['start', '-w', '-l', '../server.log', '-o', settings]
    for (let attempt = 1; ; attempt++) {
      await rm(log, { force: true, recursive: true, maxRetries: 10 })
      try {
        await this.run('pg_ctl', start, this.cluster)
        return url
      } catch (cause) {
        const reason = (existsSync(log) && readFileSync(log, 'utf8').trim()) || this.explain(cause as Error).message
        if (reason.includes('could not bind')) {
          throw new Error(takenPort(port), { cause })
        }
        // The last connections of a server that was killed take a moment to end.
        if (!reason.includes('shared memory block') || attempt > 20) {
          throw new Error(`PostgreSQL does not start on port ${port}:\n${reason}`, { cause })
        }
        await pause(500)
      }
    }
  }

  async stop(): Promise<void> {
    await this.run('pg_ctl', ['stop', '-w', '-m', 'fast'], this.cluster)
  }

  private urlAt(port: number): string {
    return `postgres://postgres:${readFileSync(join(this.home, 'password'), 'utf8')}@127.0.0.1:${port}/postgres`
  }

  private async run(program: string, args: string[], cluster: string): Promise<void> {
    const env = { ...process.env, PGDATA: this.pathFrom(cluster) }
    // In a hidden window of its own, or Ctrl-C would end PostgreSQL on Windows before the back end has closed.
    const options = { ...this.owner, cwd: cluster, env, windowsHide: true }
    const running = promisify(execFile)(join(this.programs, program), args, options)
    // On Windows the server that it has started holds on to its pipes, which would never end.
    const { stdout, stderr } = running.child
    running.child.once('exit', () => setTimeout(() => (stdout?.destroy(), stderr?.destroy()), 200))
    await running
  }

  /** What the owner can do about a program that doesn't run, where that is known. */
  private explain(cause: Error & { code?: number }): Error {
    if (process.platform !== 'win32') return cause
    // So Windows ends a program that lacks a library or has it too old, and PostgreSQL's programs tell it of one another.
    if (/0xC000013[59]/i.test(`0x${cause.code?.toString(16)} ${cause.message}`)) {
      const missing = 'Microsoft\'s "Visual C++ Redistributable, x64"'
      return new Error(`PostgreSQL needs ${missing}. Install that, then start again.`, { cause })
    }
    // They read paths in the PC's own alphabet, and a new cluster takes nothing but UTF-8.
    const path = [this.programs, this.home].find((folder) => /[^ -~]/.test(folder))
    if (!path) return cause
    const advice = 'Move CorvanaPartner to a folder such as C:\\corvana, then start again.'
    return new Error(`PostgreSQL can't use ${path}: only letters from A to Z will do. ${advice}\n${cause.message}`, {
      cause,
    })
  }

  /** PostgreSQL refuses to run as root, and the user it runs as may not pass the folders above the cluster. */
  private pathFrom(cluster: string): string {
    return this.owner ? '/proc/self/cwd' : cluster
  }
}

/**
 * What PostgreSQL would choose on Macs and PCs leaves the newest writes in a cache of the disk, and a power cut empties
 * that.
 */
const syncMethod = { darwin: 'fsync_writethrough', win32: 'fsync' }[process.platform as string] ?? 'fdatasync'

/** A copy by root or from a USB stick has lost its owner or its modes, and PostgreSQL refuses such a cluster. */
function reclaim(path: string, owner?: { uid: number; gid: number }): void {
  const facts = lstatSync(path, { throwIfNoEntry: false })
  if (!facts || facts.isSymbolicLink()) return
  if (owner && facts.uid !== owner.uid) chownSync(path, owner.uid, owner.gid)
  // Windows knows no more than whether a file may be changed.
  const isWindows = process.platform === 'win32'
  const needed = isWindows ? 0o200 : facts.isDirectory() ? 0o700 : 0o600
  const forbidden = isWindows ? 0 : 0o027
  if ((facts.mode & (needed | forbidden)) !== needed) chmodSync(path, needed)
  if (facts.isDirectory()) for (const name of readdirSync(path)) reclaim(join(path, name), owner)
}

/** "The database system is starting up" and the like, and "too many connections". */
const busyStates = ['57P03', '53300']

/** Also true of another folder's PostgreSQL, which listens elsewhere. */
function isOtherProgram(pid: number, port: number): boolean {
  // There PostgreSQL goes by its shared memory, and would take any other PostgreSQL for the one in this file.
  if (process.platform === 'win32') return true
  try {
    process.kill(pid, 0)
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
  // A process that is dead but not yet cleared away has no command line.
  const command = existsSync(`/proc/${pid}`)
    ? readFileSync(`/proc/${pid}/cmdline`, 'utf8').replaceAll('\0', ' ')
    : spawnSync('ps', ['-ww', '-o', 'args=', '-p', `${pid}`], { encoding: 'utf8' }).stdout
  return !command.includes(`postgres -p ${port} `)
}

function ordinaryUser(): { uid: number; gid: number } {
  // Nothing there stands for a folder whose path is barred, as /proc does.
  if (process.platform === 'darwin') throw new Error('PostgreSQL refuses to run as root. Start without sudo.')
  const users = readFileSync('/etc/passwd', 'utf8')
    .split('\n')
    .map((line) => line.split(':'))
  const user = users.find(([name]) => name === 'postgres') ?? users.find(([name]) => name === 'nobody')
  if (!user) throw new Error('PostgreSQL needs an ordinary user, "postgres" or "nobody"')
  return { uid: Number(user[2]), gid: Number(user[3]) }
}
