import { toText } from './coerce'

/**
 * Joins the parts of an address into one text. Removes the "/" between regions and leaves out names that the parts
 * repeat:
 *
 *     formatAddress(address.address, address.detailed_address)    // 重庆市青禾县桑溪镇槐花巷12号
 */
export const formatAddress = (...texts: (string | null | undefined)[]) =>
  texts
    .flatMap((text) => toText(text).split('/'))
    .map((part) => part.trim())
    // Region pickers insert one of these names for municipalities like 重庆市, which have no city level.
    .filter((part) => part !== '市辖区' && part !== '县')
    .reduce(appendWithoutOverlap, '')

/** Appends a part to the address without repeating its beginning: "重庆市" + "重庆市青禾县" is "重庆市青禾县". */
function appendWithoutOverlap(address: string, part: string) {
  // A single common character isn't a repetition, as in "桑溪镇" + "镇中学".
  for (let length = Math.min(address.length, part.length); length > 1; length--) {
    if (address.endsWith(part.slice(0, length))) return address + part.slice(length)
  }
  return address + part
}
