import { reportOf } from '../common/failure'

const secretFields = /^(password|pin|admin_cred|staff_cred|headers|.*token)$/i

/** A copy of an event's properties without passwords, PINs and tokens, wherever in them they stand. */
export function withoutSecrets(value: unknown): unknown {
  if (typeof value === 'string') return value.replace(/([?&]\w*token=)[^&#\s"]*/gi, '$1')
  if (Array.isArray(value)) return value.map(withoutSecrets)
  if (typeof value !== 'object' || value === null) return value
  if (value instanceof Error || 'config' in value) return withoutSecrets(reportOf(value))
  const kept = Object.entries(value).filter(([field]) => !secretFields.test(field))
  return Object.fromEntries(kept.map(([field, entry]) => [field, withoutSecrets(entry)]))
}
