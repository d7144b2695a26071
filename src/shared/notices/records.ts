/*
 * Makes a task of each trouble the database reports, with an answer that closes it and, for
 * `deviceLoggedOut`, one before it that logs out.
 */
import { DatabaseX } from 'lucide-react'
import { closeTrouble, logOutDevice, useTroubles } from '../../database'
import { useString } from '../../ui'
import type { TaskGroup } from './tasks'

/** What this device can't store or send, and what the server has lost. */
export function useRecordTasks(): TaskGroup {
  const string = useString()
  const logOut = { title: string('logout'), onPress: () => void logOutDevice() }
  // The id holds the count, so a trouble that grows from 2 records to 3 is told as a new one.
  const tasks = useTroubles().map((trouble) => ({
    id: `${trouble.name} ${trouble.records}`,
    title: string(trouble.name),
    text: string(`${trouble.name}Hint`, { records: trouble.records }),
    answers: [
      ...(trouble.name === 'deviceLoggedOut' ? [logOut] : []),
      { title: string('continue'), onPress: () => closeTrouble(trouble) },
    ],
  }))
  return { about: 'records', icon: DatabaseX, tasks }
}
