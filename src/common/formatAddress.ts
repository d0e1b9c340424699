import { toText } from './coerce'

/**
 * Joins the parts of an address without slashes and repeated names:
 *
 *     formatAddress('重庆市/青禾县/桑溪镇', '桑溪镇槐花巷12/3号') // 重庆市青禾县桑溪镇槐花巷12/3号
 */
export const formatAddress = (...texts: (string | null | undefined)[]) =>
  texts
    .flatMap((text) => splitRegions(toText(text)))
    .map((part) => part.trim())
    // Remove the placeholders that region pickers insert for municipalities like 重庆市, which have no city level.
    .filter((part) => part !== '市辖区' && part !== '县')
    .reduce(appendWithoutOverlap, '')

/** Splits an address at the slashes between its regions. Keeps a slash beside a digit or letter, as in 12/3号. */
function splitRegions(text: string) {
  const parts: string[] = []
  for (const part of text.split('/')) {
    const previousPart = parts.at(-1)
    const isPartOfNumber = previousPart && (/[\dA-Za-z]$/.test(previousPart) || /^[\dA-Za-z]/.test(part))
    if (isPartOfNumber) parts[parts.length - 1] = `${previousPart}/${part}`
    else parts.push(part)
  }
  return parts
}

/**
 * Appends a part to an address without repeating the names of regions and streets: "重庆市" + "重庆市青禾县" becomes
 * "重庆市青禾县". Numbers can repeat on purpose: "12号" + "12号楼301" stays as it is.
 */
function appendWithoutOverlap(address: string, part: string) {
  if (/^\d/.test(part)) return address + part
  // Start with the longest possible overlap. A single shared character doesn't count, as in "桑溪镇" + "镇中学".
  for (let length = Math.min(address.length, part.length); length > 1; length--) {
    // The repeated text must be a whole name. "渝北区" and "北区大道" only share a part of their names.
    const isAfterRegion = /(^|[省市区县旗州盟乡镇]|街道)$/.test(address.slice(0, -length))
    if (isAfterRegion && address.endsWith(part.slice(0, length))) return address + part.slice(length)
  }
  return address + part
}
