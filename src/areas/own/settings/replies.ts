/**
 * Adds the parameter types of two password calls to `Asks`.
 */
declare module '@/api/replies' {
  interface Asks {
    'user.pay_password': { mobile: string; code: string; pay_password: string }
    'user.changUserPasswdFromUser': { oldPasswd: string; newPasswd: string }
  }
}
/**
 * Without an import or export, the block above would declare a new module instead of extending the
 * existing one.
 */
export {}
