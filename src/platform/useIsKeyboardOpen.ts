import { useState } from 'react'
import { useWindowDimensions } from 'react-native'

/** A browser's own bars come and go too, and take less. */
const leastKeyboard = 150

/** Whether somebody types in a window that the on-screen keyboard has made lower. */
export function useIsKeyboardOpen(): boolean {
  const { width, height } = useWindowDimensions()
  const [whole, setWhole] = useState({ width, height })
  if (width !== whole.width || height > whole.height) setWhole({ width, height })
  const isLower = width === whole.width && whole.height - height >= leastKeyboard
  return isLower && Boolean(document.activeElement?.matches('input, textarea'))
}
