import { ok, refuse } from './area.ts'
import { table } from './tables.ts'

interface Sms {
  mobile: string
  code: string
}

/** What phones would have received, latest last. */
export const sentSms = table('sms', (): Sms[] => [])

export const findLastSms = (mobile: unknown) => sentSms.findLast((sms) => sms.mobile === String(mobile))

/** Sends a new code to a phone; it stands in the terminal. Gives back the answer: `sendSms: ({ phone }) => sendCode(phone)`. */
export function sendSmsCode(mobile: unknown) {
  if (!/^1\d{10}$/.test(String(mobile))) return refuse('手机号要 11 位')
  const code = String(Math.floor(100_000 + Math.random() * 900_000))
  sentSms.push({ mobile: String(mobile), code })
  console.info(`SMS to ${mobile}: ${code}`)
  return ok(null, '验证码已发送')
}

/** Whether this is the code that the phone got last; from now on it is good for nothing. */
export function redeemSmsCode(mobile: unknown, code: unknown) {
  const right = isSmsCodeCorrect(mobile, code)
  if (right) sentSms.push({ mobile: String(mobile), code: '' })
  return right
}

/** Whether this is the code that the phone got last. */
export const isSmsCodeCorrect = (mobile: unknown, code: unknown) => findLastSms(mobile)?.code === String(code).trim()
