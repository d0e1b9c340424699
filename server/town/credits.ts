import { toYuan } from '../../src/common/money.ts'
import { nextId, now, table } from '../kept.ts'
import { tellPaid } from './notices.ts'
import { personById } from './people.ts'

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
  const person = personById(user_id)
  if (!person) return
  person.cents += cents
  credits.push({ id: nextId(credits), user_id: person.id, time: now(), what, cents })
  const wallet = '/pages/appmerchant/index/bankCard/index-wallet?isMerchants=2'
  tellPaid(person.id, `${what}到账 ${toYuan(cents)} 元`, wallet)
}
