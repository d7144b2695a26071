import { get } from 'node:http'
import { createInterface } from 'node:readline'
import type { Print } from '../../backend/printers/paper'
import { backendOf, slipsOf } from '../../e2e/paper'

/** Watches the printers, which themselves keep only their last few dozen slips. Answers what reads all slips so far. */
export function followPaper(address: string): () => [printer: string, slip: string][] {
  const rolls = new Map<string, Print[]>()
  const take = (line: string) => {
    if (!line.startsWith('data: ')) return
    const { name, prints }: { name: string; prints: Print[] } = JSON.parse(line.slice('data: '.length))
    rolls.set(name, [...(rolls.get(name) ?? []), ...prints])
  }
  // It breaks off when the restaurant closes.
  get(`${backendOf(address)}/printers/events`, (events) =>
    createInterface(events)
      .on('line', take)
      .on('error', () => {}),
  )
  return () =>
    [...rolls].flatMap(([printer, prints]) => slipsOf(prints).map((slip): [string, string] => [printer, slip]))
}
