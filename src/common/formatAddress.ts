import { toText } from './coerce'

/**
 * An address in one text, from its parts as records keep them: without "/", and no place twice.
 *
 *     formatAddress(address.address, address.detailed_address)    // 重庆市青禾县桑溪镇槐花巷12号
 */
export const formatAddress = (...texts: (string | null | undefined)[]) =>
  texts
    .flatMap((text) => toText(text).split('/'))
    .map((part) => part.trim())
    // Regions name these where a city has no other level.
    .filter((part) => part !== '市辖区' && part !== '县')
    .reduce((all, part) => {
      // "重庆市" + "重庆市青禾县"; one letter alone, as in "桑溪镇" + "镇中学", is no repetition.
      for (let length = Math.min(all.length, part.length); length > 1; length--) {
        if (all.endsWith(part.slice(0, length))) return all + part.slice(length)
      }
      return all + part
    }, '')
