import { showAlert } from '../../src/platform/alert'

/**
 * A field with a message that comes up at its first letter, just where somebody is tapping. The title says how often it
 * was answered.
 */
const search = document.createElement('input')
document.body.append(search)
search.focus()
let answers = 0
const onPress = () => void (document.title = `${++answers}`)
const interrupt = () => {
  showAlert('Lost records', '', [{ text: 'Continue', onPress }])
  document.querySelector('button')!.click()
}
search.addEventListener('input', interrupt, { once: true })
