/**
 * The developer log. Of a failure only its name, message and stack are written: the record of a failed request
 * also holds what was sent, a password or a token included.
 */
export function log(line: string, cause?: unknown): void {
  if (cause === undefined) console.warn(line)
  else console.warn(line, cause instanceof Error ? (cause.stack ?? String(cause)) : cause)
}
