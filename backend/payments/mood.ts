import { setTimeout as sleep } from 'node:timers/promises'

const moods = ['accepts', 'refuses', 'late'] as const

/** How the payment service answers the devices; the page of trials sets it. */
export const service = { mood: 'accepts' as (typeof moods)[number] }

export function setMood(name: string): void {
  service.mood = moods.find((mood) => mood === name) ?? service.mood
}

/** Tells, after as long as the service's mood has it, whether a request is taken up at all. */
export async function isWilling(): Promise<boolean> {
  const { mood } = service
  if (mood === 'late') await sleep(8000)
  return mood !== 'refuses'
}
