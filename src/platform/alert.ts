import { answersOnceRead } from './onceRead'

export type AlertButton = { text: string; onPress?(): void }

/**
 * A message over whatever is on the screen, until one of its buttons is pressed or what it returns is called. It mostly
 * comes up by itself, so it leaves the focus to whoever is typing, and the screen in use.
 */
export function showAlert(title: string, message: string, buttons: AlertButton[]): () => void {
  const alert = document.createElement('div')
  alert.role = 'alertdialog'
  alert.ariaLive = 'assertive'
  alert.ariaLabel = title || message
  // As a popover it lies in the browser's top layer, over popups too. Older browsers go by the layer's number.
  alert.popover = 'manual'
  alert.style.cssText = `
    position: fixed; z-index: 1000; inset: ${isTypingBelow() ? '72px 0 auto' : 'auto 0 148px'}; margin: 0 auto; width: min(400px, calc(100vw - 48px));
    box-sizing: border-box; padding: 24px; border: 1px solid #d5dbe5; border-radius: 16px; color: #333;
    background: #fff; font: 16px/1.45 HelveticaNeue, sans-serif; box-shadow: 0 8px 32px #00000059`
  if (title) alert.append(line(title, 'font: 18px/1.4 HelveticaNeue-Bold, sans-serif; margin-bottom: 8px'))
  alert.append(line(message, 'overflow-wrap: anywhere; white-space: pre-line'))

  const row = line('', 'display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 8px; margin-top: 20px')
  const close = () => alert.remove()
  const onceRead = answersOnceRead()
  for (const { text, onPress } of buttons) {
    const answer = () => {
      close()
      onPress?.()
    }
    row.append(alertButton(text, onceRead(answer)))
  }
  alert.append(row)
  document.body.append(alert)
  alert.showPopover?.()
  return close
}

/** What somebody types into stays in sight. */
function isTypingBelow(): boolean {
  const field = document.activeElement
  if (!field?.matches('input, textarea')) return false
  const { top, bottom } = field.getBoundingClientRect()
  return top + bottom > window.innerHeight
}

function alertButton(text: string, onPress: () => void): HTMLElement {
  const button = document.createElement('button')
  button.textContent = text
  button.style.cssText = `
    min-width: 96px; min-height: 48px; padding: 0 16px; border: 0; border-radius: 8px; cursor: pointer;
    color: #1f5ad6; background: #3377ff14; font: 16px HelveticaNeue-Medium, sans-serif`
  // Nor does a press take the focus from a field.
  button.onmousedown = (event) => event.preventDefault()
  button.onclick = onPress
  return button
}

function line(text: string, style: string): HTMLElement {
  const element = document.createElement('div')
  element.textContent = text
  element.style.cssText = style
  return element
}
