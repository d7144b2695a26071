import type { IconName } from '../../ui'
import { useDocketTasks } from './dockets'
import { useRecordTasks } from './records'
import { useRefundTasks } from './refunds'

/** Something that staff must deal with. */
export interface Task {
  id: string
  title: string
  text: string
  /** What deals with this one alone. */
  answers: readonly Answer[]
}

export interface Answer {
  title: string
  /** Does what the task asks for; the others put it aside. */
  isDeed?: boolean
  onPress(): void
}

export interface TaskGroup {
  /** A docket rings: an order needs somebody, who may be away from the screen. */
  about: 'dockets' | 'money' | 'records'
  icon: IconName
  /** Oldest first. */
  tasks: readonly Task[]
  /** What deals with all of them. */
  answerAll?: Answer
}

/** All that waits for staff, the worst first. */
export function useTasks(): readonly TaskGroup[] {
  const groups: TaskGroup[] = [useDocketTasks(), useRefundTasks(), useRecordTasks()]
  return groups.filter(({ tasks }) => tasks.length > 0)
}
