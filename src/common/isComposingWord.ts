/**
 * Returns whether a press of the Enter key only confirms a Chinese word. Browsers report the key code 229 in this case.
 *
 * Don't check `isComposing`. Android keyboards also compose words in Latin letters, so it's also true when the user taps
 * the keyboard's search key after such a word.
 */
export const isComposingWord = ({ keyCode }: KeyboardEvent) => keyCode === 229
