const toldAt = new Map<string, number>()

/** Logs a failure once a minute: a full disk fails every request of every device, many times a second. */
export function tellTrouble(what: string, cause: unknown): void {
  const { message = String(cause) } = (cause ?? {}) as { message?: string }
  const diskFull = message.split('\n').find((line) => /no space left/i.test(line))
  const trouble = diskFull ? 'disk full' : `${what} ${message.split('\n')[0]}`
  if (Date.now() - (toldAt.get(trouble) ?? 0) < 60_000) return
  if (toldAt.size > 1000) toldAt.clear()
  toldAt.set(trouble, Date.now())
  console.error(what, diskFull ?? cause)
}
