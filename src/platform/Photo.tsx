import type { CSSProperties } from 'react'

/** A picture that covers its parent. It is fetched and decoded after the frame that shows it, so no press waits. */
export function Photo({ uri, onError }: { uri: string; onError(): void }) {
  return <img alt="" loading="lazy" decoding="async" draggable={false} onError={onError} style={cover} src={uri} />
}

const cover: CSSProperties = {
  position: 'absolute',
  width: '100%',
  height: '100%',
  objectFit: 'cover',
  // Otherwise a long touch would open the browser's menu for pictures.
  pointerEvents: 'none',
}
