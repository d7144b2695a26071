import { useContext, type ReactNode } from 'react'
import type { TextProps, ViewProps } from 'react-native'
import { StyleSheet, Text as FullText, unstable_createElement, View as FullView } from 'react-native-web'
import InsideText from 'react-native-web/dist/exports/Text/TextAncestorContext.js'
import './reactNative.css'

// What the app's build gives for 'react-native'. The library's View and Text stand ready to be measured and to take
// over gestures, which costs each of them a dozen hooks. Nearly all of ours only hold a style: they are a bare element.
export * from 'react-native-web'

export function View(props: ViewProps): ReactNode {
  const isInText = useContext(InsideText)
  if (isInText || !isPlain(props)) return <FullView {...(props as object)} />
  return element('div', props, [bases.view, props.style])
}

export function Text({ numberOfLines, ...props }: TextProps): ReactNode {
  const isInText = useContext(InsideText)
  if (!isPlain(props)) return <FullText numberOfLines={numberOfLines} {...(props as object)} />
  const style = [isInText ? bases.inner : bases.text, cutAfter(numberOfLines), props.style]
  const holdsElements = typeof props.children === 'object'
  const children = holdsElements ? <InsideText value>{props.children}</InsideText> : props.children
  return element(isInText ? 'span' : 'div', { ...props, children }, style)
}

const plainProps = new Set([
  'style',
  'children',
  'role',
  'tabIndex',
  'dataSet',
  'onPointerDown',
  'onClick',
  'onKeyDown',
])

/**
 * Decided by the names of the properties, not their values: otherwise a handler that comes and goes would replace the
 * element.
 */
function isPlain(props: object): boolean {
  for (const name in props) if (!plainProps.has(name) && !name.startsWith('aria-')) return false
  return true
}

function element(Tag: 'div' | 'span', props: { children?: ReactNode }, style: unknown[]): ReactNode {
  for (const name in props) {
    if (name !== 'style' && name !== 'children') return unstable_createElement(Tag, { ...props, style })
  }
  const [className, inline] = StyleSheet.resolve(style as never)
  return (
    <Tag className={className} style={inline ?? undefined}>
      {props.children}
    </Tag>
  )
}

function cutAfter(lines: number | undefined): unknown {
  if (!lines) return null
  return lines === 1 ? bases.oneLine : [bases.someLines, { WebkitLineClamp: lines }]
}

/** A class of the stylesheet, in the form in which the library takes one. */
const asStyle = (name: string) => ({ $$css: true, [name]: name })

const bases = {
  view: asStyle('view'),
  text: asStyle('text'),
  inner: asStyle('text inner'),
  oneLine: asStyle('one-line'),
  someLines: asStyle('some-lines'),
}
