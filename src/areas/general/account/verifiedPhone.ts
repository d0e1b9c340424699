/**
 * The phone number that the user has just verified, and the SMS code that verified it. They aren't passed in the page
 * URL, because anybody could then open the password page for somebody else's number.
 */
let verifiedPhone: { mobile: string; code: string } | undefined

export function saveVerifiedPhone(mobile: string, code: string) {
  verifiedPhone = { mobile, code }
}

/** Returns the SMS code that verified this phone number, or undefined if the number isn't verified. */
export const findVerificationCode = (mobile: string) =>
  verifiedPhone?.mobile === mobile ? verifiedPhone.code : undefined

/** Forgets the verified phone number after the password is set, because the server accepts each SMS code only once. */
export function clearVerifiedPhone() {
  verifiedPhone = undefined
}
