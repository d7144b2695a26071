import { topLine } from '../common/screen'

const shownFor = 3000

let current: HTMLElement | null = null

/** A short line over the title bar, under the line of what needs staff, where it hides no main button; a new one takes the place of the last. */
export function showToast(text: string): void {
  current?.remove()
  const toast = (current = showLine(text))
  setTimeout(() => toast.remove(), shownFor)
}

/** The same until what it returns is called. */
export function showHint(text: string): () => void {
  const hint = showLine(text)
  return () => hint.remove()
}

function showLine(text: string): HTMLElement {
  const toast = document.createElement('div')
  toast.role = 'status'
  toast.textContent = text
  // As a popover it lies in the browser's top layer, over popups and alerts alike.
  toast.popover = 'manual'
  toast.style.cssText = `
    position: fixed; inset: max(${topLine + 8}px, env(safe-area-inset-top)) 0 auto; margin: 0 auto; width: fit-content;
    max-width: min(560px, calc(100vw - 32px)); box-sizing: border-box; padding: 12px 20px; border: 0;
    border-radius: 12px; background: #1f2733f2; color: #fff; font: 16px/1.4 HelveticaNeue-Medium, sans-serif;
    text-align: center; overflow-wrap: anywhere; box-shadow: 0 8px 24px #0000003d`
  // Whoever touches it presses nothing that lies hidden beneath.
  toast.onclick = () => toast.remove()
  document.body.append(toast)
  toast.showPopover()
  return toast
}
