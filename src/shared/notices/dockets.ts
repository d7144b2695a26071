/*
 * Turns each print notice into a task whose one answer strikes it off, and gives the group an
 * answer that prints them all again.
 */
import { PrinterX } from 'lucide-react'
import { useNotices } from '../../print/notices'
import { useString } from '../../ui'
import type { TaskGroup } from './tasks'

/** The dockets that are not on paper. */
export function useDocketTasks(): TaskGroup {
  const string = useString()
  const notices = useNotices()
  const count = notices.length
  return {
    about: 'dockets',
    icon: PrinterX,
    tasks: notices.map(({ id, title, cause, strikeOff }) => ({
      id,
      title,
      text: cause,
      answers: [{ title: string('printNotNeeded'), onPress: strikeOff }],
    })),
    answerAll: {
      title: count === 1 ? string('printAgain') : string('printAllAgain', { count }),
      // Goes through the notices of this render in their order, not waiting for one before the
      // next.
      onPress: () => notices.forEach(({ printAgain }) => printAgain()),
    },
  }
}
