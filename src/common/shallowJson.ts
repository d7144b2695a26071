const deepest = 50

/** Reads JSON from outside. Thousands of lists, one in another, would keep all others waiting for seconds. */
export function parseShallow(text: string): unknown {
  let [depth, isInText] = [0, false]
  for (let at = 0; at < text.length; at++) {
    const sign = text[at]
    if (isInText && sign === '\\') at++
    else if (sign === '"') isInText = !isInText
    else if (isInText) continue
    else if (sign === '[' || sign === '{') depth++
    else if (sign === ']' || sign === '}') depth--
    if (depth > deepest) throw new SyntaxError('This JSON is nested too deeply')
  }
  return JSON.parse(text)
}
