import type { Answer, Notice } from '../../../../src/print/notices'
import { machine } from '../../machine'

export * from '../../../../src/print/notices'

const asked = new Set<string>()

/** Staff try once more, and then tell the kitchen themselves. */
function answerTo(title: string): 'printAgain' | 'strikeOff' {
  machine.tell(title)
  if (asked.has(title)) return 'strikeOff'
  asked.add(title)
  return 'printAgain'
}

export async function askStaff({ title }: Notice, isSettled: () => Promise<boolean>): Promise<Answer> {
  const answer = answerTo(title)
  return (await isSettled()) ? 'settled' : answer
}

export const showLost = (notices: readonly Notice[]): void =>
  notices.forEach((notice) => notice[answerTo(notice.title)]())
export const openLost = (): readonly Notice[] => []
export const useNotices = (): readonly Notice[] => []
