/**
 * Returns a short hash, so that the app can recognise a text without storing it. Not suitable for secrets. The
 * constants come from cyrb53, a simple public-domain hash function.
 */
export function hashText(text: string) {
  let hash1 = 0xdeadbeef
  let hash2 = 0x41c6ce57
  for (let index = 0; index < text.length; index++) {
    const character = text.charCodeAt(index)
    hash1 = Math.imul(hash1 ^ character, 2654435761)
    hash2 = Math.imul(hash2 ^ character, 1597334677)
  }
  // `>>> 0` converts negative numbers to positive ones.
  return `${hash1 >>> 0} ${hash2 >>> 0}`
}
