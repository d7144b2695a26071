import { useEffect, useState } from 'react'
import { useWindowDimensions } from 'react-native'
import { keyboard } from './keyboard'

/** Whether the on-screen keyboard floats over the screen instead of pushing it up. */
export function useIsFloatingKeyboard(): boolean {
  const { width } = useWindowDimensions()
  const [isFloating, setIsFloating] = useState(false)
  useEffect(() => keyboard.onFrameChange((frame) => setIsFloating(frame.width !== width)), [width])
  return isFloating
}
