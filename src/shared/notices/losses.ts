/*
 * Sums up all lost records in one task, or none at a count of zero.
 */
import { DatabaseX } from 'lucide-react'
import { forgetLosses, useLostRecords } from '../../database'
import { useString } from '../../ui'
import type { TaskGroup } from './tasks'

/** What the server has lost and no device could give back. */
export function useLossTasks(): TaskGroup {
  const string = useString()
  const records = useLostRecords()
  // The count is part of the id, so 3 lost records and later 5 are two different tasks.
  const task = {
    id: `lost records ${records}`,
    title: string('recordsLost'),
    text: string('recordsLostHint', { records }),
    answers: [{ title: string('continue'), onPress: forgetLosses }],
  }
  return { about: 'records', icon: DatabaseX, tasks: records ? [task] : [] }
}
