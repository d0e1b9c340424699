import { toYuan } from '../../src/common/money.ts'
import { nextId, nowInSeconds, table } from '../tables.ts'
import { notifyAboutPayment } from './notices.ts'
import { findPersonById } from './people.ts'

/** Money that the platform has added to a user's balance, such as a prize or a delivery fee. */
interface Credit {
  id: number
  user_id: number
  /** Unix time. */
  time: number
  /** Reason for the credit, shown to the user. */
  title: string
  cents: number
}

export const credits = table('credits', (): Credit[] => [])

/** Adds money to a user's balance and notifies the user. */
export function creditUserBalance(userId: unknown, reason: string, cents: number) {
  const person = findPersonById(userId)
  if (!person) return
  person.cents += cents
  credits.push({ id: nextId(), user_id: person.id, time: nowInSeconds(), title: reason, cents })
  // `isMerchants=2` opens the user's own wallet. 1 would open the wallet of the user's shop.
  const walletPageUrl = '/pages/appmerchant/index/bankCard/index-wallet?isMerchants=2'
  notifyAboutPayment(person.id, `${reason}到账 ${toYuan(cents)} 元`, walletPageUrl)
}
