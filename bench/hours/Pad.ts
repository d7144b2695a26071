import { readPaper } from '../../e2e/paper'
import type { Order } from '../../src/database/schema'

export interface Taking {
  method: string
  amount: number
}

/** What staff can tell of the evening without the system's records: the orders, what guests paid, and the paper. */
export class Pad {
  readonly orders: Order[] = []
  readonly takings: Taking[] = []
  readonly receipts = new Set<string>()
  readonly dockets = new Set<string>()

  /** `float` lay in the drawer at the beginning. */
  constructor(
    private readonly address: string,
    readonly float: number,
  ) {}

  /** A sample printer keeps only its last few dozen. */
  async tearOffSlips(): Promise<void> {
    for (const [printer, slips] of Object.entries(await readPaper(this.address))) {
      for (const slip of slips) (printer === 'Cashier' ? this.receipts : this.dockets).add(slip)
    }
  }
}
