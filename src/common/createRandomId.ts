/** Creates a unique id that nobody can guess: 32 random hexadecimal digits. */
export function createRandomId() {
  const randomBytes = crypto.getRandomValues(new Uint8Array(16))
  return Array.from(randomBytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
}
