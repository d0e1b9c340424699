import { ok, refuse } from './area.ts'
import { table } from './tables.ts'

interface Sms {
  mobile: string
  /** Verification code, or an empty string after the phone's previous code has been used. */
  code: string
}

/** Text messages to all phones, with the latest one last. */
export const sentSms = table('sms', (): Sms[] => [])

export const findLastSms = (mobile: unknown) => sentSms.findLast((sms) => sms.mobile === String(mobile))

/**
 * Simulates a text message with a verification code by logging the code to the terminal. Returns the reply for the app,
 * so handlers can be as short as `({ phone }) => sendSmsCode(phone)`.
 */
export function sendSmsCode(mobile: unknown) {
  const isMobileNumber = /^1\d{10}$/.test(String(mobile))
  if (!isMobileNumber) return refuse('手机号要 11 位')
  const sixDigitCode = String(Math.floor(100_000 + Math.random() * 900_000))
  sentSms.push({ mobile: String(mobile), code: sixDigitCode })
  console.info(`SMS to ${mobile}: ${sixDigitCode}`)
  return ok(null, '验证码已发送')
}

/** Returns whether a code is the last one sent to the phone, and invalidates the code if so. */
export function redeemSmsCode(mobile: unknown, code: unknown) {
  const isCorrect = isSmsCodeCorrect(mobile, code)
  // Only the last code sent to a phone is valid, so adding an empty one invalidates the correct code.
  if (isCorrect) sentSms.push({ mobile: String(mobile), code: '' })
  return isCorrect
}

/** Whether a code is the last one sent to the phone. Unlike `redeemSmsCode`, this doesn't invalidate the code. */
export const isSmsCodeCorrect = (mobile: unknown, code: unknown) => findLastSms(mobile)?.code === String(code).trim()
