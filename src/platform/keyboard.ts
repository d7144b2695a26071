type VirtualKeyboard = EventTarget & { readonly boundingRect: DOMRect }

export const keyboard = {
  /** Every key that is pressed in the window, by its name: "7", "Backspace", "Enter". */
  onKey(listener: (key: string) => void): () => void {
    const tell = ({ key, isComposing }: KeyboardEvent) => !isComposing && listener(key)
    window.addEventListener('keydown', tell)
    return () => window.removeEventListener('keydown', tell)
  },
  /** The on-screen keyboard's size. Browsers that don't tell it stay silent. */
  onFrameChange(listener: (frame: { width: number }) => void): () => void {
    const { virtualKeyboard } = navigator as Navigator & { virtualKeyboard?: VirtualKeyboard }
    // A keyboard that closes reports a width of 0, and no longer counts as floating.
    const announce = () => listener({ width: virtualKeyboard?.boundingRect.width || window.innerWidth })
    virtualKeyboard?.addEventListener('geometrychange', announce)
    return () => virtualKeyboard?.removeEventListener('geometrychange', announce)
  },
  /** Whether a field takes what is typed. */
  hasField: (): boolean => document.activeElement?.matches('input, textarea') ?? false,
  dismiss(): void {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  },
}
