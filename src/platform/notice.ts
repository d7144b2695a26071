import { alertButton, line, type AlertButton } from './alert'

/** The next notice moves up under the finger, and a double tap must not answer that one too. */
const doubleTap = 500

let stack: HTMLElement | null = null
let answeredAt = -Infinity

/**
 * A warning at the top of the window, over whichever screen is shown, until one of its buttons is pressed; the last
 * button is the main one. Unlike an alert it leaves the rest of the window in use. Several stand below each other.
 */
export function showNotice(title: string, message: string, buttons: AlertButton[]): void {
  const notice = line('', `
    display: flex; flex-wrap: wrap; align-items: center; justify-content: flex-end; gap: 8px; margin: 8px 12px 12px;
    padding: 12px 12px 12px 16px; border: 2px solid #d92d20; border-radius: 12px; background: #fff; color: #333;
    font: 15px/1.4 HelveticaNeue, sans-serif; box-shadow: 0 4px 12px #0000003d; pointer-events: auto`)
  notice.role = 'alert'
  const texts = line('', 'flex: 1 1 280px; overflow-wrap: anywhere')
  texts.append(line(title, 'color: #b42318; font: 17px/1.35 HelveticaNeue-Bold, sans-serif'), line(message, ''))
  notice.append(texts)
  for (const [index, { text, onPress }] of buttons.entries()) {
    const button = alertButton(text, () => {
      if (performance.now() - answeredAt < doubleTap) return
      answeredAt = performance.now()
      notice.remove()
      onPress?.()
    })
    if (index === buttons.length - 1) Object.assign(button.style, { color: '#fff', background: '#37f' })
    notice.append(button)
  }
  stack ??= createStack()
  stack.append(notice)
  stack.showPopover()
}

function createStack(): HTMLElement {
  const element = line('', `
    position: fixed; inset: env(safe-area-inset-top) 0 auto; margin: 0 auto; width: min(760px, 100vw); max-height: 45vh;
    padding: 0; border: 0; background: none; overflow-y: auto; pointer-events: none`)
  // As a popover it lies in the browser's top layer.
  element.popover = 'manual'
  document.body.append(element)
  return element
}
