import { existsSync, statSync } from 'node:fs'
import { userInfo } from 'node:os'

/**
 * Root's start goes on as the folder's owner. Otherwise it would leave files behind that the service, which runs as that
 * user, can neither read nor change.
 */
export function goOnAsOwnerOf(folder) {
  if (process.getuid?.() !== 0 || !existsSync(folder)) return
  const { uid } = statSync(folder)
  const owner = uid === 0 ? null : userWith(uid)
  if (!owner) return
  process.initgroups(owner.username, owner.gid)
  process.setgid(owner.gid)
  process.setuid(uid)
  process.env.HOME = owner.homedir
  // npm has named root's own, which nobody else may read.
  for (const name of ['npm_config_cache', 'npm_config_userconfig']) delete process.env[name]
}

/** Asks the system, since a Mac's /etc/passwd doesn't list its users. Null for a number that nobody has. */
function userWith(uid) {
  process.seteuid(uid)
  try {
    return userInfo()
  } catch {
    return null
  } finally {
    process.seteuid(0)
  }
}
