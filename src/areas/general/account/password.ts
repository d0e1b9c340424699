/** A password mixes letters and digits, 6 to 18 of them, and holds nothing else. */
export const isSoundPassword = (text: string) => /^(?=.*\d)(?=.*[A-Za-z])[A-Za-z\d]{6,18}$/.test(text)
