import { unref } from 'vue'
import { toText } from './coerce'

/**
 * The build compiles templates against this module instead of Vue. It only replaces `toDisplayString`, which converts
 * the value of `{{ … }}` to text. Objects, lists and booleans become an empty string, because the server sometimes
 * sends them instead of a text. A failed calculation becomes "–".
 */
export * from 'vue'
export function toDisplayString(value: unknown) {
  const text = toText(unref(value))
  return text === 'NaN' ? '–' : text
}
