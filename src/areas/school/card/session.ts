import { arrayOrEmpty } from '@/common/coerce'
import { storage } from '@/common/storage'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { secrets } from '@/platform/secrets'
import { ownCards, systemOf, type CardLogin, type CardSystem } from './systems'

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
/** What was paid with it lately. */
export const loadEntries = async () => cardSystem().entries(await cardLogin())

/** Signs in to a card that its system has found. Another school's card gives way to it. */
export async function keepCard({ school, code, account, password }: CardLogin, system: CardSystem, bashu: boolean) {
  storage.set('merchant_id', school)
  storage.set('student_code', account)
  storage.set('school_sc_code', code)
  storage.set('bashu', bashu ? 1 : 0)
  // The platform's own cards have none.
  if (system !== ownCards) await secrets.set('student_password', password)
}

/** The card that is remembered for a school. */
export async function rememberedCard(school: Numeric) {
  const cards = arrayOrEmpty(await secrets.get('school_number'))
  return cards.find((one) => isSameNumber(one.school_id, school))
}

/** Keeps one card for each school, or forgets this school's. */
export async function rememberCard({ school, account, password }: CardLogin, remember: boolean) {
  const others = arrayOrEmpty(await secrets.get('school_number')).filter((one) => !isSameNumber(one.school_id, school))
  const mine = { school_id: school, code: account, password }
  await secrets.set('school_number', remember ? [...others, mine] : others)
}
