import dayjs from 'dayjs'
import 'dayjs/locale/id.js'
import advancedFormat from 'dayjs/plugin/advancedFormat.js'
import { languageFor } from '../i18n'

dayjs.extend(advancedFormat)

/** "Monday, 21st December"; in Indonesian too the day of the month keeps its English ending: "Senin, 21st Desember". */
export function dateLine(time: number, language: string): string {
  const date = dayjs(time)
  const local = date.locale(languageFor(language))
  return `${local.format('dddd')}, ${date.locale('en').format('Do')} ${local.format('MMMM')}`
}
