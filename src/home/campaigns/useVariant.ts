import type { Twins } from '../../common/campaign'
import { useAppSelector } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'

/** Reads a campaign's texts and pictures: in Indonesia from their twins, where those are filled in. */
export function useVariant() {
  const isIndonesian = useAppSelector((state) => selectCountry(state) === 'ID')
  return <Name extends string>(fields: NoInfer<Twins<Name>> | undefined, name: Name): string =>
    (isIndonesian && fields?.[`id_${name}`]) || fields?.[name] || ''
}
