import { unref } from 'vue'
import { toText } from './coerce'

/**
 * Templates are compiled against this in place of Vue, for one thing: what `{{ … }}` draws is always words. A record,
 * a list or `true` where the server usually sends a text is left out, and a figure that can't be reckoned is "–".
 */
export * from 'vue'
export function toDisplayString(value: unknown) {
  const words = toText(unref(value))
  return words === 'NaN' ? '–' : words
}
