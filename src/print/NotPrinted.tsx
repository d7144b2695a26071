import type { StyleProp, ViewStyle } from 'react-native'
import { NoticeBoard, useString, type BoardLine } from '../ui'
import { useNotices, type Notice } from './notices'

/** Tells staff on duty of the dockets that are not on paper, until they have dealt with each. */
export function NotPrinted() {
  const string = useString()
  const notices = useNotices()
  const printAll = () => notices.forEach(({ printAgain }) => printAgain())
  return (
    <NoticeBoard
      lines={notices.map((notice) => ({
        ...lineOf(notice),
        answers: [{ title: string('printNotNeeded'), onPress: notice.strikeOff }],
      }))}
      answerAll={{ title: string('printAgain'), onPress: printAll }}
    />
  )
}

/** The same where nobody is on duty: it can be read, and nobody can strike a docket off. */
export function NotPrintedMessage({ style }: { style: StyleProp<ViewStyle> }) {
  return <NoticeBoard lines={useNotices().map(lineOf)} style={style} />
}

const lineOf = ({ id, title, cause }: Notice): BoardLine => ({ id, title, text: cause })
