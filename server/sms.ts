import { ok, refuse } from './area.ts'
import { table } from './tables.ts'

interface Sms {
  mobile: string
  /** Verification code. An empty code means that the previous code to this phone has been used. */
  code: string
}

/** Text messages to all phones, with the latest one last. */
export const sentSms = table('sms', (): Sms[] => [])

export const findLastSms = (mobile: unknown) => sentSms.findLast((sms) => sms.mobile === String(mobile))

/**
 * Creates a verification code and logs it to the terminal instead of sending it. Returns the reply for the app, so
 * handlers can be as short as `({ phone }) => sendSmsCode(phone)`.
 */
export function sendSmsCode(mobile: unknown) {
  const isMobileNumber = /^1\d{10}$/.test(String(mobile))
  if (!isMobileNumber) return refuse('手机号要 11 位')
  const sixDigitCode = String(Math.floor(100_000 + Math.random() * 900_000))
  sentSms.push({ mobile: String(mobile), code: sixDigitCode })
  console.info(`SMS to ${mobile}: ${sixDigitCode}`)
  return ok(null, '验证码已发送')
}

/** Whether a code is the last one sent to the phone. A correct code becomes invalid, so that it works only once. */
export function redeemSmsCode(mobile: unknown, code: unknown) {
  const isCorrect = isSmsCodeCorrect(mobile, code)
  // Only the last code sent to a phone is valid. Add an empty one to invalidate it.
  if (isCorrect) sentSms.push({ mobile: String(mobile), code: '' })
  return isCorrect
}

/** Whether a code is the last one sent to the phone. Unlike `redeemSmsCode`, this doesn't invalidate the code. */
export const isSmsCodeCorrect = (mobile: unknown, code: unknown) => findLastSms(mobile)?.code === String(code).trim()
