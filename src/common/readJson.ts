/**
 * Reads JSON from outside that has at most so many lists and objects. Each takes its time, and millions of them would
 * keep all others waiting for seconds.
 */
export function readJson(text: string, most: number): unknown {
  for (let at = 0, count = 0; at < text.length; at++) {
    if ((text[at] === '[' || text[at] === '{') && ++count > most) throw new SyntaxError('Too many lists and objects')
  }
  return JSON.parse(text)
}
