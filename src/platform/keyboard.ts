type VirtualKeyboard = EventTarget & { readonly boundingRect: DOMRect }

/** The on-screen keyboard. Browsers that don't tell its size stay silent. */
export const keyboard = {
  onFrameChange(listener: (frame: { width: number }) => void): () => void {
    const { virtualKeyboard } = navigator as Navigator & { virtualKeyboard?: VirtualKeyboard }
    const announce = () => virtualKeyboard && listener({ width: virtualKeyboard.boundingRect.width })
    virtualKeyboard?.addEventListener('geometrychange', announce)
    return () => virtualKeyboard?.removeEventListener('geometrychange', announce)
  },
  dismiss(): void {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  },
}
