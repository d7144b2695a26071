import { machine } from '../../machine'

export * from '../../../../src/platform/toast'

export const showToast = machine.tell
export function showHint(text: string): () => void {
  machine.tell(text)
  return () => {}
}
