import { isIdCardNumber } from '@/common/checks'

/** Removes all spaces. Pasted numbers often have a space at the end, which the user can't see. */
export const removeSpaces = (text: string) => text.replace(/\s/g, '')

/** Returns whether a text is a valid ID card number, apart from spaces. Remove the spaces before sending the number. */
export const isIdCardNumberIgnoringSpaces = (text: string) => isIdCardNumber(removeSpaces(text))
