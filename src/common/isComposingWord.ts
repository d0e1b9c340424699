/**
 * Returns whether the user is composing a Chinese word. The Enter key then only confirms the word. Safari reports such
 * key presses with code 229.
 */
export const isComposingWord = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229
