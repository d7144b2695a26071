/** Conveniences that the code uses and that the oldest browsers named in the manual lack. */
const conveniences: readonly (readonly [owner: object, functions: object])[] = [
  [
    URL,
    {
      canParse(address: string): boolean {
        try {
          return Boolean(new URL(address))
        } catch {
          return false
        }
      },
    },
  ],
  [
    Array.prototype,
    {
      toReversed(this: unknown[]): unknown[] {
        return [...this].reverse()
      },
      toSorted(this: unknown[], compare?: (a: unknown, b: unknown) => number): unknown[] {
        return [...this].sort(compare)
      },
      toSpliced(this: unknown[], ...change: [number, number, ...unknown[]]): unknown[] {
        const copy = [...this]
        copy.splice(...change)
        return copy
      },
      with(this: unknown[], index: number, value: unknown): unknown[] {
        const copy = [...this]
        copy[index < 0 ? index + copy.length : index] = value
        return copy
      },
    },
  ],
  // Without popovers a toast or an alert is there as soon as it is in the page.
  [HTMLElement.prototype, { showPopover() {} }],
]

for (const [owner, functions] of conveniences) {
  for (const [name, value] of Object.entries(functions)) {
    if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true })
  }
}

export {}
