import { toYuan } from '../../src/common/money.ts'
import { nextId, nowInSeconds, table } from '../tables.ts'
import { notifyAboutPayment } from './notices.ts'
import { findPersonById } from './people.ts'

interface Credit {
  id: number
  user_id: number
  time: number
  /** What it was for, in a word. */
  what: string
  cents: number
}

/** What came to people's balances without a payment to them. */
export const credits = table('credits', (): Credit[] => [])

/** Puts money on somebody's balance; he hears of it, and finds it in his wallet. */
export function credit(user_id: unknown, what: string, cents: number) {
  const person = findPersonById(user_id)
  if (!person) return
  person.cents += cents
  credits.push({ id: nextId(credits), user_id: person.id, time: nowInSeconds(), what, cents })
  const wallet = '/pages/appmerchant/index/bankCard/index-wallet?isMerchants=2'
  notifyAboutPayment(person.id, `${what}到账 ${toYuan(cents)} 元`, wallet)
}
