import type { Notice } from '../../../../src/print/notices'
import { machine } from '../../machine'

export * from '../../../../src/print/notices'

export function showNotice({ title }: Notice): () => void {
  machine.tell(title)
  return () => {}
}
export const useNotices = (): readonly Notice[] => []
