import { generateRandomString } from '../../common/randomText'

const [digits, small] = ['0123456789', 'abcdefghijklmnopqrstuvwxyz']
const capitals = small.toUpperCase()
const sets = [digits, small, capitals, small + capitals, small + digits, capitals + digits, small + capitals + digits]

/** Random characters of one of the numbered sets; under any other number, of all letters and digits. */
export const generateId = (length: number, set: number): string => generateRandomString(length, sets[set])
