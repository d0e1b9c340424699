import { unref } from 'vue'
import { toText } from './coerce'

/**
 * Compiled templates import this module instead of Vue. The module exports everything from Vue, but replaces
 * `toDisplayString`.
 */
export * from 'vue'

/**
 * Converts the value of `{{ … }}` to text. Objects, arrays and booleans become an empty string, because the server
 * sometimes sends them instead of a string. The result of a failed calculation (NaN) becomes "–".
 */
export function toDisplayString(value: unknown) {
  const text = toText(unref(value))
  return text === 'NaN' ? '–' : text
}
