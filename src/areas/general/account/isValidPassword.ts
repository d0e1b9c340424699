/** A valid password consists of 6 to 18 letters and digits, with at least one of each. */
export const isValidPassword = (password: string) => /^(?=.*\d)(?=.*[A-Za-z])[A-Za-z\d]{6,18}$/.test(password)
