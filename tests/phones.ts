import type { Phone } from '../scripts/phone.ts'

/** All phones that the current test has opened. */
export const phones: Phone[] = []
