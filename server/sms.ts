import { ok, refuse } from './area.ts'
import { table } from './tables.ts'

interface Sms {
  mobile: string
  /** Verification code, or an empty string in the entry that `redeemSmsCode` adds. */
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
  const code = String(Math.floor(100_000 + Math.random() * 900_000))
  sentSms.push({ mobile: String(mobile), code })
  console.info(`SMS to ${mobile}: ${code}`)
  return ok(null, '验证码已发送')
}

/** Returns whether a code is the last one sent to the phone. A correct code can't be used again. */
export function redeemSmsCode(mobile: unknown, code: unknown) {
  const isCorrect = isSmsCodeCorrect(mobile, code)
  // Only the phone's last code is valid, so an empty one invalidates it.
  if (isCorrect) sentSms.push({ mobile: String(mobile), code: '' })
  return isCorrect
}

/** Returns whether a code is the last one sent to the phone. The code remains valid. */
export const isSmsCodeCorrect = (mobile: unknown, code: unknown) => findLastSms(mobile)?.code === String(code).trim()
