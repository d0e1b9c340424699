import type { Phone } from '../scripts/phone.ts'

/** Those that the running test has opened. */
export const phones: Phone[] = []
