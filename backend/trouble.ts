const toldAt = new Map<string, number>()

/** Logs a failure once a minute: a full disk fails every request of every device, many times a second. */
export function tellTrouble(what: string, cause: unknown): void {
  const { code = '', message = String(cause) } = (cause ?? {}) as { code?: string; message?: string }
  const isDiskFull = ['53100', 'ENOSPC'].includes(code)
  const trouble = isDiskFull ? code : `${what} ${message.split('\n')[0]}`
  if (Date.now() - (toldAt.get(trouble) ?? 0) < 60_000) return
  if (toldAt.size > 1000) toldAt.clear()
  toldAt.set(trouble, Date.now())
  console.error(what, isDiskFull ? message : cause)
}
