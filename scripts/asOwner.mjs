import { existsSync, readFileSync, statSync } from 'node:fs'

/**
 * Root's start goes on as the folder's owner. Otherwise it would leave files behind that the service, which runs as that
 * user, can neither read nor change.
 */
export function goOnAsOwnerOf(folder) {
  if (process.getuid?.() !== 0 || !existsSync(folder)) return
  const { uid } = statSync(folder)
  const users = readFileSync('/etc/passwd', 'utf8').split('\n')
  const [name, , , group, , home] = users.map((line) => line.split(':')).find(([, , id]) => id === `${uid}`) ?? []
  if (!name || uid === 0) return
  process.initgroups(name, Number(group))
  process.setgid(Number(group))
  process.setuid(uid)
  process.env.HOME = home
  // npm has named root's own, which nobody else may read.
  for (const name of ['npm_config_cache', 'npm_config_userconfig']) delete process.env[name]
}
