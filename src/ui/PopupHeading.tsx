import { useContext } from 'react'
import { MyAppText, type MyAppTextProps } from './MyAppText'
import { PopupTitleId } from './PopupContainer'

/** The title of a popup that has no `PopupHeader`. */
export function PopupHeading(text: MyAppTextProps) {
  const id = useContext(PopupTitleId)
  return <MyAppText id={id} center size={24} weight="bold" tone="ink" {...text} />
}
