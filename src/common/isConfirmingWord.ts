/**
 * Returns whether a press of the Enter key only confirms the Chinese word that the user is typing. Safari reports such
 * key presses with code 229.
 */
export const isConfirmingWord = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229
