import { useEffect, useState } from 'react'
import { useWhileShown } from '../platform/shownScreen'
import { useAppDispatch } from '../store'
import { setPopupVisible } from '../store/popup'
import type { Tab } from './orderLists'

/** A search lasts as long as staff look at its tab: another tab or another screen ends it. */
export function useSearchText(tab: Tab): [text: string, setText: (text: string) => void] {
  const dispatch = useAppDispatch()
  const [text, setText] = useState('')
  const [searchedTab, setSearchedTab] = useState(tab)
  if (searchedTab !== tab) {
    setSearchedTab(tab)
    setText('')
  }
  useEffect(() => void dispatch(setPopupVisible('filterOptionsVisible', false)), [dispatch, tab])
  useWhileShown(() => () => {
    setText('')
    dispatch(setPopupVisible('filterOptionsVisible', false))
  })
  return [text, setText]
}
