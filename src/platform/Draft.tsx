import { createContext, useContext, useState, type ReactNode } from 'react'
import { useBackPress } from './backPress'

const NoteEntry = createContext<(isEntered: true) => void>(() => {})

/**
 * Frames what drops its entries when it closes. Once staff have entered something in it, Back does nothing there any
 * more, because on a phone each swipe from the edge is one; its own buttons still close it.
 */
export function Draft({ children }: { children?: ReactNode }) {
  const [isEntered, setEntered] = useState(false)
  // Registered with the first entry, and so asked before whatever closes the draft.
  useBackPress(() => true, isEntered)
  return <NoteEntry value={setEntered}>{children}</NoteEntry>
}

/** A part of a draft whose entries are kept when it closes, or are none worth keeping. */
export function NoDraft({ children }: { children?: ReactNode }) {
  return <NoteEntry value={ignore}>{children}</NoteEntry>
}

/** What a field or a choice calls when staff have changed it. */
export const useNoteEntry = () => useContext(NoteEntry)

const ignore = () => {}
