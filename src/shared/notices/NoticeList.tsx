/*
 * Lays out the waiting tasks as one part per group, each with scrolling rows, and adds the offline
 * advice below them. One guard from `answersOnceRead` goes from the list through groups and rows
 * down to the buttons, and every `onPress` passes through it. A change in the tasks' ids or their
 * order brings a new guard. Without one, as in the read-only list, the same rows are drawn with no
 * buttons.
 */
import { useId, useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native'
import { leastTouch } from '../../common/screen'
import { Colors, isTablet, Shadows, Styles, u } from '../../common/theme'
import { answersOnceRead } from '../../platform/onceRead'
import { Button, Icon, MyAppText, useString, type IconName } from '../../ui'
import type { Answer, Task, TaskGroup } from './tasks'

interface NoticeListProps {
  groups: readonly TaskGroup[]
  /** Adds what staff should know while the device is offline. */
  hasAdvice: boolean
  /** Where nobody is on duty it can be read, and not answered. */
  isReadOnly?: boolean
}

/** All that waits for staff, by what it is about. */
export function NoticeList({ groups, hasAdvice, isReadOnly }: NoticeListProps) {
  // Tasks `a` and `b` give `a,b`; once `a` is gone it is `b`, and the guard is renewed. A new text
  // under the same id changes nothing here.
  const listed = groups.flatMap(({ tasks }) => tasks.map(({ id }) => id)).join()
  // The guard is kept with the ids it was made for, so renders that leave the ids alone go on with
  // the same one.
  const [read, setRead] = useState(() => ({ listed, once: answersOnceRead() }))
  // Each row that comes or goes moves the others, and their answers.
  if (read.listed !== listed) setRead({ listed, once: answersOnceRead() })
  // Undefined also takes away the button that answers for all, since groups and rows test the
  // guard before they draw any.
  const onceRead = isReadOnly ? undefined : read.once
  // What answers for all stays in sight while its rows scroll.
  const List = isReadOnly ? ScrollView : View
  return (
    <List style={styles.list}>
      {groups.map((group, position) => (
        <Group key={group.about} {...group} isFirst={position === 0} onceRead={onceRead} />
      ))}
      {hasAdvice && <OfflineAdvice isFirst={groups.length === 0} />}
    </List>
  )
}

type OnceRead = ReturnType<typeof answersOnceRead>

/**
 * The button for all stands outside the rows' scroll view, so it stays put while they move. Only
 * where it is drawn does the part's least height double, from 72 to 144 units.
 */
function Group({ icon, tasks, answerAll, isFirst, onceRead }: TaskGroup & { isFirst: boolean; onceRead?: OnceRead }) {
  return (
    <Part icon={icon} isFirst={isFirst} style={answerAll && onceRead && styles.withAll}>
      <ScrollView role="list" style={styles.rows}>
        {tasks.map((task, position) => (
          <TaskRow key={task.id} {...task} hasRule={position > 0} onceRead={onceRead} />
        ))}
      </ScrollView>
      {answerAll && onceRead && (
        <Button main title={answerAll.title} onPress={onceRead(answerAll.onPress)} style={styles.all} />
      )}
    </Part>
  )
}

/** One answer stands beside its text, several under it. */
function TaskRow({ title, text, answers, hasRule, onceRead }: Task & { hasRule: boolean; onceRead?: OnceRead }) {
  // Several rows can have a button with the same words, such as `continue`, so each button is
  // described by its row's title.
  const titleId = useId()
  // None or one goes beside the text. Of several, the last is the main one: on a phone it fills a
  // line, and `wrap-reverse` stacks lines upwards, so the last of three stands on top.
  const hasSeveral = answers.length > 1
  return (
    <View role="listitem" style={[styles.row, hasRule && styles.rule, !hasSeveral && styles.short]}>
      <View style={!hasSeveral && Styles.grow}>
        <MyAppText id={titleId} size={16} weight="bold" tone="ink" style={styles.title}>
          {title}
        </MyAppText>
        <MyAppText size={14} tone="quiet">
          {text}
        </MyAppText>
      </View>
      {onceRead && (
        <View style={hasSeveral ? styles.answers : styles.beside}>
          {answers.map((answer, position) => (
            <AnswerButton
              key={answer.title}
              {...answer}
              isMain={hasSeveral && position === answers.length - 1}
              describedBy={titleId}
              onceRead={onceRead}
            />
          ))}
        </View>
      )}
    </View>
  )
}

function AnswerButton({
  isMain,
  title,
  isDeed,
  onPress,
  describedBy,
  onceRead,
}: Answer & { isMain: boolean; describedBy: string; onceRead: OnceRead }) {
  return (
    <Button
      kind={isDeed ? 'outline' : 'plain'}
      title={title}
      aria-describedby={describedBy}
      onPress={onceRead(onPress)}
      style={[styles.answer, isMain && styles.main]}
      textStyle={styles.answerText}
    />
  )
}

/**
 * Without tasks it is the first part, and leaves out both its title and the band above it.
 */
function OfflineAdvice({ isFirst }: { isFirst: boolean }) {
  const string = useString()
  return (
    <Part icon="offline" isFirst={isFirst} style={styles.last} markStyle={styles.high}>
      {!isFirst && (
        <MyAppText size={16} weight="bold" tone="ink" style={styles.title}>
          {string('noInternetBigBannerTitle')}
        </MyAppText>
      )}
      <ScrollView style={styles.rows}>
        {advice.map((key) => (
          <MyAppText key={key} size={16} style={styles.advice}>
            {string(key)}
          </MyAppText>
        ))}
      </ScrollView>
    </Part>
  )
}

/**
 * Shown in this order. `as const` keeps the exact keys for `string`; a plain array would widen
 * them to any text.
 */
const advice = ['noInternetBigBannerSubTitle1', 'noInternetBigBannerSubTitle2', 'noInternetBigBannerSubTitle3'] as const

interface PartProps {
  icon: IconName
  isFirst: boolean
  style?: ViewStyle
  markStyle?: ViewStyle
  children: ReactNode
}

/**
 * The icon is placed absolutely, so it takes no room from the children: on a tablet it spans 24 to
 * 48 units from the left, and the padding of 72 keeps the text clear of it.
 */
function Part({ icon, isFirst, style, markStyle, children }: PartProps) {
  return (
    <View style={[styles.part, !isFirst && styles.apart, style]}>
      {isTablet && <Icon name={icon} size={u(24)} color={Colors.redInk} style={[styles.mark, markStyle]} />}
      {children}
    </View>
  )
}

/**
 * Shrinking is weighted by height: if a group and the advice are equally high and together 100
 * pixels too high, the advice, at 1000 to 1, gives up nearly all of them, until its least height
 * of 72 units stops it.
 */
const styles = StyleSheet.create({
  list: {
    flexGrow: 0,
    maxHeight: '100%',
    overflow: 'hidden',
    borderBottomLeftRadius: isTablet ? 0 : u(12),
    borderBottomRightRadius: u(12),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  part: {
    flexShrink: 1,
    minHeight: u(72),
    paddingVertical: u(8),
    paddingLeft: u(isTablet ? 72 : 16),
    paddingRight: u(16),
  },
  withAll: { minHeight: u(144) },
  // Where there is no room for all, the advice gives way first.
  last: { flexShrink: 1000 },
  apart: { borderTopWidth: u(8), borderTopColor: Colors.mist },
  // Beside the first row, or the first line of the advice.
  mark: { position: 'absolute', top: u(27), left: u(24) },
  high: { top: u(8) },
  rows: { flexGrow: 0, flexShrink: 1 },
  title: isTablet ? {} : { fontSize: u(15), lineHeight: u(20) },
  row: { paddingVertical: u(8) },
  short: { minHeight: u(64), flexDirection: 'row', alignItems: 'center', gap: u(isTablet ? 16 : 12) },
  rule: { borderTopWidth: 1, borderTopColor: Colors.line },
  answers: {
    flexDirection: 'row',
    flexWrap: 'wrap-reverse',
    justifyContent: 'flex-end',
    gap: u(8),
    marginTop: u(12),
  },
  beside: { maxWidth: isTablet ? '40%' : u(116) },
  answer: { minHeight: leastTouch, ...(!isTablet && { flexGrow: 1, paddingHorizontal: u(12) }) },
  // On a phone it has a line of its own, above the others.
  main: isTablet ? {} : { flexBasis: '100%' },
  answerText: isTablet ? {} : { fontSize: u(15) },
  all: { marginVertical: u(8), borderColor: Colors.blueInk, backgroundColor: Colors.blueInk },
  // The figure stands out.
  advice: {
    paddingVertical: u(4),
    paddingLeft: u(18),
    textIndent: -u(18),
    ...(!isTablet && { fontSize: u(15), lineHeight: u(21) }),
  } as object,
})
