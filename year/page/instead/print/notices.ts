import type { Answer, Notice } from '../../../../src/print/notices'
import { machine } from '../../machine'

export * from '../../../../src/print/notices'

const asked = new Set<string>()

/** Staff try once more, and then tell the kitchen themselves. */
export async function askStaff({ title }: Notice, isSettled: () => Promise<boolean>): Promise<Answer> {
  machine.tell(title)
  if (await isSettled()) return 'settled'
  if (asked.has(title)) return 'strikeOff'
  asked.add(title)
  return 'printAgain'
}
export const useNotices = (): readonly Notice[] => []
