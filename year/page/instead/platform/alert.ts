import { machine } from '../../machine'

export * from '../../../../src/platform/alert'

export function showAlert(title: string, message: string): () => void {
  machine.tell(`${title} ${message}`)
  return () => {}
}
