import { listOf } from '@/common/given'
import { storage } from '@/common/storage'
import { same, type Numeric } from '@/common/same'
import { secrets } from '@/platform/secrets'
import { ownCards, systemOf, type CardLogin } from './systems'

/** The school whose card is signed in. */
export const cardSchool = () => storage.get('merchant_id') ?? ''

export const cardSystem = () => systemOf(cardSchool(), Number(storage.get('bashu')) === 1)

export const cardLogin = async (): Promise<CardLogin> => ({
  school: cardSchool(),
  code: storage.get('school_sc_code') ?? '',
  account: storage.get('student_code') ?? '',
  password: (await secrets.get('student_password')) ?? '',
})

/** The card that is signed in, as its system knows it now. */
export const loadCard = async () => cardSystem().load(await cardLogin())

/** Schools whose cards live in the Bashu system have this code. */
export const isBashu = (code: string) => code === '099'

/** Signs in to a card that its system has found. Another school's card gives way to it. */
export async function keepCard({ school, code, account, password }: CardLogin) {
  storage.set('merchant_id', school)
  storage.set('student_code', account)
  storage.set('school_sc_code', code)
  storage.set('bashu', isBashu(code) ? 1 : 0)
  // The platform's own cards have none.
  if (cardSystem() !== ownCards) await secrets.set('student_password', password)
}

/** The card that is remembered for a school. */
export async function rememberedCard(school: Numeric) {
  const cards = listOf(await secrets.get('school_number'))
  return cards.find((one) => same(one.school_id, school))
}

/** Keeps one card for each school, or forgets this school's. */
export async function rememberCard({ school, account, password }: CardLogin, remember: boolean) {
  const others = listOf(await secrets.get('school_number')).filter((one) => !same(one.school_id, school))
  const mine = { school_id: school, code: account, password }
  await secrets.set('school_number', remember ? [...others, mine] : others)
}
