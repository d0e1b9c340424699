/**
 * Returns whether the Enter key only confirms a Chinese word that the user is composing. Don't check `isComposing`
 * instead, because it's also true for the search key of Android keyboards after a word in Latin letters.
 */
export const isComposingWord = ({ keyCode }: KeyboardEvent) => keyCode === 229
