/** A valid password has 6 to 18 characters: at least one letter, at least one digit, and nothing else. */
export const isValidPassword = (password: string) => /^(?=.*\d)(?=.*[A-Za-z])[A-Za-z\d]{6,18}$/.test(password)
