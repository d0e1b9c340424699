import { toText } from './coerce'

/**
 * Joins the parts of an address without slashes and repeated names:
 *
 *     formatAddress('重庆市/青禾县/桑溪镇', '桑溪镇槐花巷12号') // 重庆市青禾县桑溪镇槐花巷12号
 */
export const formatAddress = (...texts: (string | null | undefined)[]) =>
  texts
    .flatMap((text) => toText(text).split('/'))
    .map((part) => part.trim())
    // Remove the placeholders that region pickers insert for municipalities like 重庆市, which have no city level.
    .filter((part) => part !== '市辖区' && part !== '县')
    .reduce(appendWithoutOverlap, '')

/** Appends a part to an address without repeating shared text: "重庆市" + "重庆市青禾县" becomes "重庆市青禾县". */
function appendWithoutOverlap(address: string, part: string) {
  // Start with the longest possible overlap. A single shared character doesn't count, as in "桑溪镇" + "镇中学".
  for (let length = Math.min(address.length, part.length); length > 1; length--) {
    if (address.endsWith(part.slice(0, length))) return address + part.slice(length)
  }
  return address + part
}
