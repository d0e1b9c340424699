/**
 * The phone number that the user has just verified, with its SMS code. Don't pass the code in the URL of the password
 * page. Otherwise, a link could open that page for somebody else's phone number.
 */
let verifiedPhone: { mobile: string; code: string } | undefined

export function rememberVerifiedPhone(mobile: string, code: string) {
  verifiedPhone = { mobile, code }
}

/** Returns the SMS code that the user has entered for a phone number, or undefined if the number isn't verified. */
export function findVerifiedSmsCode(mobile: string) {
  return verifiedPhone?.mobile === mobile ? verifiedPhone.code : undefined
}

/** Call this after saving a password. The saved SMS code no longer works, because each code only works once. */
export function forgetVerifiedPhone() {
  verifiedPhone = undefined
}
