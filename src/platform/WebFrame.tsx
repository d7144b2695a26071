import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { createPageFrame, type PageFrame } from './pageFrame'

interface WebFrameProps {
  url: string
  /** What a screen reader calls the page. */
  title: string
  onError?(error: Error): void
}

/** Shows the page of an address, and fills its parent. */
export function WebFrame({ url, title, onError }: WebFrameProps) {
  const [hasFailed, setHasFailed] = useState(false)
  const [frame] = useState(() =>
    createPageFrame({ onLoadStart: () => setHasFailed(false), onNoConnection: () => setHasFailed(true) }),
  )
  const report = useEffectEvent(() => onError?.(new Error(`The page "${title}" could not be loaded`)))
  useEffect(() => frame.open(url), [frame, url])
  useEffect(() => void (hasFailed && report()), [hasFailed])
  return <PageFrameView frame={frame} title={title} />
}

/** Shows a frame that its owner navigates and exchanges messages with. */
export function PageFrameView({ frame, title }: { frame: PageFrame; title: string }) {
  const holder = useRef<HTMLDivElement>(null)
  useEffect(() => frame.attach(holder.current!), [frame])
  return <div ref={holder} role="region" aria-label={title} style={holderStyle} />
}

const holderStyle = { flex: 1, position: 'relative', minHeight: 0 } as const
