import { useContext } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigation, NavigationRoot, type ScreenProps } from './navigation'
import { ShownScreen } from './shownScreen'

vi.spyOn(console, 'warn').mockImplementation(() => {})

function Screen({ componentId, table = '' }: ScreenProps & { table?: string }) {
  const name = componentId + table
  return <p>{useContext(ShownScreen) ? name : `(${name})`}</p>
}
for (const name of ['Home', 'Menu', 'Payment']) navigation.register(name, Screen)

/** The mounted screens, bottom first; covered ones stand in brackets. */
function mounted(): string {
  const paragraphs = renderToStaticMarkup(<NavigationRoot />).matchAll(/<p>(.*?)<\/p>/g)
  return [...paragraphs].map(([, name]) => name).join(' ')
}

beforeEach(() => navigation.setRoot({ name: 'Home', id: 'home' }))

test('covers screens and uncovers them again', () => {
  navigation.push('home', { name: 'Menu', id: 'menu', props: { table: ' 12' } })
  navigation.push('menu', { name: 'Payment', id: 'pay' })
  expect(mounted()).toBe('(home) (menu 12) pay')
  navigation.pop('pay')
  expect(mounted()).toBe('(home) menu 12')
  navigation.push('menu', { name: 'Payment', id: 'pay' })
  navigation.popToRoot('home')
  expect(mounted()).toBe('home')
})

test('a second tap neither opens a screen twice nor closes the one beneath', () => {
  navigation.push('home', { name: 'Menu', id: '12:30:05' })
  navigation.push('home', { name: 'Menu', id: '12:30:05' })
  navigation.push('home', { name: 'Payment', id: '12:30:05' })
  expect(mounted()).toMatch(/^\(home\) \(12:30:05\) Payment#\d+$/)
  navigation.pop(navigation.stack().at(-1)!.id)
  navigation.pop('12:30:05')
  navigation.pop('12:30:05')
  expect(mounted()).toBe('home')
})

test('a screen that is gone opens nothing, and the root stays', () => {
  navigation.setRoot({ name: 'Menu', id: 'menu' })
  navigation.push('home', { name: 'Payment', id: 'pay' })
  navigation.pop('menu')
  expect(mounted()).toBe('menu')
})
