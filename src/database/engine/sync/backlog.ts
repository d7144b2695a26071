import type { Change, Unit } from './protocol'

/**
 * Collects news that comes in parts, and sorts the changes into groups that the screens can show one after another: all
 * changes of one record, and those of records that belong together, such as an order and its bill.
 */
export class Backlog {
  readonly units: Unit[] = []
  readonly changes: Change[] = []
  private readonly groups = new Set<Change[]>()
  private readonly byRecord = new Map<string, Map<string, Change[]>>()
  private readonly byTie = new Map<unknown, Change[]>()

  constructor(private readonly tieOf: (change: Change) => unknown) {}

  addUnit(unit: Unit): void {
    this.units.push(unit)
    for (const change of unit.changes) this.add(change)
  }

  add(change: Change): void {
    const records = this.byRecord.get(change.type) ?? new Map<string, Change[]>()
    const group = records.get(change.id) ?? this.tiedGroup(change)
    group.push(change)
    this.changes.push(change)
    this.groups.add(group)
    this.byRecord.set(change.type, records.set(change.id, group))
  }

  touches(type: string, id: string): boolean {
    return this.byRecord.get(type)?.has(id) ?? false
  }

  /** The groups that none of these units has touched, and all other changes. */
  apartFrom(units: readonly Unit[]): { groups: Change[][]; others: Change[] } {
    const touched = new Set(
      units.flatMap((unit) => unit.changes).map(({ type, id }) => this.byRecord.get(type)?.get(id) ?? []),
    )
    return { groups: [...this.groups].filter((group) => !touched.has(group)), others: [...touched].flat() }
  }

  private tiedGroup(change: Change): Change[] {
    const tie = this.tieOf(change)
    const group = this.byTie.get(tie) ?? []
    if (tie != null) this.byTie.set(tie, group)
    return group
  }
}
