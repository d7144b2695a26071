import { useCallback } from 'react'
import { useAppStore } from '../store'
import type { PrintAsk, PrintResult } from './printAsk'
import { startPrinting } from './startPrinting'

/** `startPrinting` for components. The function stays the same, and works on after its component has gone. */
export function usePrint(): (ask: PrintAsk) => Promise<PrintResult> {
  const store = useAppStore()
  return useCallback((ask) => startPrinting(store, ask), [store])
}
