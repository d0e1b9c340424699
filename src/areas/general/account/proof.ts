/**
 * The number that a code from an SMS has proved, with that code. It stands in no address, so that nobody
 * can open the password page for somebody else's number.
 */
let proof: { mobile: string; code: string } | undefined

export function keepProof(mobile: string, code: string) {
  proof = { mobile, code }
}

/** The code that proved this number. */
export const proofOf = (mobile: string) => (proof?.mobile === mobile ? proof.code : undefined)

/** A code lets its owner set a password once. */
export function dropProof() {
  proof = undefined
}
