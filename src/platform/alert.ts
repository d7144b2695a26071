export type AlertButton = { text: string; onPress?(): void }

/**
 * A system alert over the whole window: it stays until one of its buttons is pressed, or until what it returns is
 * called.
 */
export function showAlert(title: string, message: string, buttons: AlertButton[]): () => void {
  const dialog = document.createElement('dialog')
  dialog.role = 'alertdialog'
  dialog.setAttribute('aria-label', title || message)
  dialog.style.cssText = `
    width: min(400px, calc(100vw - 48px)); box-sizing: border-box; padding: 24px; border: 0; border-radius: 16px;
    color: #333; background: #fff; font: 16px/1.45 HelveticaNeue, sans-serif; box-shadow: 0 0 0 100vmax #00000080`
  if (title) dialog.append(line(title, 'font: 18px/1.4 HelveticaNeue-Bold, sans-serif; margin-bottom: 8px'))
  dialog.append(line(message, 'overflow-wrap: anywhere; white-space: pre-line'))

  const row = line('', 'display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 8px; margin-top: 20px')
  let answered = false
  const close = () => {
    answered = true
    dialog.remove()
  }
  for (const { text, onPress } of buttons) {
    const answer = () => {
      close()
      onPress?.()
    }
    row.append(alertButton(text, answer))
  }
  dialog.append(row)

  // Browsers let Escape or the back gesture close any dialog in the end, whatever its page says.
  dialog.oncancel = (event) => event.preventDefault()
  dialog.onclose = () => answered || dialog.showModal()
  document.body.append(dialog)
  dialog.showModal()
  return close
}

function alertButton(text: string, onPress: () => void): HTMLElement {
  const button = document.createElement('button')
  button.textContent = text
  button.style.cssText = `
    min-width: 96px; min-height: 48px; padding: 0 16px; border: 0; border-radius: 8px; cursor: pointer;
    color: #1f5ad6; background: #3377ff14; font: 16px HelveticaNeue-Medium, sans-serif`
  button.onclick = onPress
  return button
}

function line(text: string, style: string): HTMLElement {
  const element = document.createElement('div')
  element.textContent = text
  element.style.cssText = style
  return element
}
