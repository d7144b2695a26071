import { useState } from 'react'

/** State that holds for as long as `subject` stays the same, and is nothing again once that changes. */
export function useStateWhile<T>(subject: unknown): [T | null, (value: T | null) => void] {
  const [held, setHeld] = useState<{ subject: unknown; value: T | null }>({ subject, value: null })
  if (held.subject !== subject) setHeld({ subject, value: null })
  return [held.value, (value) => setHeld({ subject, value })]
}
