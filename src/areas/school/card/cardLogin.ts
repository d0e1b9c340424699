import { arrayOrEmpty } from '@/common/coerce'
import { storage } from '@/common/storage'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { secrets } from '@/platform/secrets'
import { getCardSystem, platformSystem, type CardLogin, type CardSystem } from './cardSystems'

/** Returns the merchant id of the school whose campus card the user has logged in to. */
export const getCampusCardSchoolId = () => storage.get('merchant_id') ?? ''

/** Returns the card system of the campus card that the user has logged in to. */
export const getCurrentCardSystem = () => getCardSystem(getCampusCardSchoolId(), Number(storage.get('bashu')) === 1)

export const getCampusCardLogin = async (): Promise<CardLogin> => ({
  schoolId: getCampusCardSchoolId(),
  schoolCode: storage.get('school_sc_code') ?? '',
  account: storage.get('student_code') ?? '',
  password: (await secrets.get('student_password')) ?? '',
})

/** Loads the campus card that the user has logged in to. */
export const loadCurrentCampusCard = async () => getCurrentCardSystem().loadCard(await getCampusCardLogin())

/** Loads the recent purchases and top-ups of the campus card that the user has logged in to. */
export const loadCampusCardTransactions = async () =>
  getCurrentCardSystem().loadTransactions(await getCampusCardLogin())

/** Saves the login of the current campus card, which replaces the login of the previous card. */
export async function saveCampusCardLogin(login: CardLogin, system: CardSystem, usesBashu: boolean) {
  storage.set('merchant_id', login.schoolId)
  storage.set('student_code', login.account)
  storage.set('school_sc_code', login.schoolCode)
  storage.set('bashu', usesBashu ? 1 : 0)
  // The platform's own campus cards have no password.
  if (system !== platformSystem) await secrets.set('student_password', login.password)
}

/** Returns the card login that the phone remembers for a school, or undefined if there is none. */
export async function findRememberedCardLogin(schoolId: Numeric) {
  const rememberedLogins = arrayOrEmpty(await secrets.get('school_number'))
  return rememberedLogins.find((login) => isSameNumber(login.school_id, schoolId))
}

/** Remembers a card login, or forgets the one for this school if `shouldRemember` is false. */
export async function updateRememberedCardLogin(login: CardLogin, shouldRemember: boolean) {
  const { schoolId, account, password } = login
  const rememberedLogins = arrayOrEmpty(await secrets.get('school_number'))
  const otherSchools = rememberedLogins.filter(({ school_id }) => !isSameNumber(school_id, schoolId))
  const currentSchool = { school_id: schoolId, code: account, password }
  await secrets.set('school_number', shouldRemember ? [...otherSchools, currentSchool] : otherSchools)
}
