import { alertButton, line, type AlertButton } from './alert'

/** A finger that was on its way to something else, or taps twice, must not answer a notice that nobody has read. */
const readingTime = 500

const waiting: { title: string; message: string; buttons: AlertButton[] }[] = []
let othersCount: HTMLElement

/**
 * A warning low in the window, over whichever screen is shown, until one of its buttons is pressed; the last
 * button is the main one. Unlike an alert it leaves the rest of the window in use, so several show one at a time.
 */
export function showNotice(title: string, message: string, buttons: AlertButton[]): void {
  waiting.push({ title, message, buttons })
  if (waiting.length === 1) showFirst()
  else countOthers()
}

function showFirst(): void {
  const [{ title, message, buttons }] = waiting
  const shownAt = performance.now()
  const notice = createCard(title, message)
  for (const [index, { text, onPress }] of buttons.entries()) {
    const button = alertButton(text, () => {
      if (performance.now() - shownAt < readingTime) return
      notice.remove()
      waiting.shift()
      if (waiting.length > 0) showFirst()
      onPress?.()
    })
    if (index === buttons.length - 1) Object.assign(button.style, { color: '#fff', background: '#36f' })
    notice.append(button)
  }
  countOthers()
  document.body.append(notice)
  notice.showPopover()
}

function countOthers(): void {
  othersCount.textContent = waiting.length > 1 ? `+${waiting.length - 1}` : ''
}

function createCard(title: string, message: string): HTMLElement {
  const warning = 'color: #b42318; font: 17px/1.35 HelveticaNeue-Bold, sans-serif'
  // It leaves free what staff steer by: the title bar, the buttons at the foot, a tablet's side menu and right panel.
  const card = line(
    '',
    `
    position: fixed; inset: auto auto 96px clamp(12px, 100vw - 760px, 96px); margin: 0;
    width: min(max(60vw - 32px, 480px), 100vw - 24px);
    display: flex; flex-wrap: wrap; align-items: center; justify-content: flex-end;
    gap: 8px; padding: 12px 12px 12px 16px; border: 2px solid #d92d20; border-radius: 12px; background: #fff;
    color: #333; font: 15px/1.4 HelveticaNeue, sans-serif; box-shadow: 0 4px 12px #0000003d; box-sizing: border-box`,
  )
  card.role = 'alert'
  // As a popover it lies in the browser's top layer.
  card.popover = 'manual'
  const texts = line('', 'flex: 1 1 260px; overflow-wrap: anywhere')
  texts.append(line(title, warning), line(message, ''))
  othersCount = line('', `${warning}; min-width: 32px; text-align: center`)
  card.append(texts, othersCount)
  return card
}
