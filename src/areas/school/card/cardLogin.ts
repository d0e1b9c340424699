import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { secrets } from '@/platform/secrets'
import { getSchoolCardSystem, platformSystem, type CardLogin, type CardSystem } from './cardSystems'

/*
 * The user is logged in to one campus card at a time. The phone stores the login, and all campus card pages use it.
 */

/** Returns the id of the school whose campus card the user has logged in to. Schools are stored as merchants. */
export const getCurrentCampusCardSchoolId = () => storage.get('merchant_id') ?? ''

/** Returns the card system of the campus card that the user has logged in to. */
export function getCurrentCampusCardSystem() {
  const usesBashuSystem = Number(storage.get('bashu')) === 1
  return getSchoolCardSystem(getCurrentCampusCardSchoolId(), usesBashuSystem)
}

/** Returns the stored account and password of the campus card that the user has logged in to. */
export const getCurrentCampusCardLogin = async (): Promise<CardLogin> => ({
  schoolId: getCurrentCampusCardSchoolId(),
  schoolCode: storage.get('school_sc_code') ?? '',
  account: storage.get('student_code') ?? '',
  password: (await secrets.get('student_password')) ?? '',
})

/** Loads the campus card that the user has logged in to. */
export const loadCurrentCampusCard = async () =>
  getCurrentCampusCardSystem().loadCard(await getCurrentCampusCardLogin())

/** Loads the recent purchases and top-ups of the campus card that the user has logged in to. */
export const loadCurrentCampusCardTransactions = async () =>
  getCurrentCampusCardSystem().loadTransactions(await getCurrentCampusCardLogin())

/** Saves the login for the campus card pages. Replaces the login of the previous card. */
export async function saveCurrentCampusCardLogin(login: CardLogin, system: CardSystem, usesBashuSystem: boolean) {
  storage.set('merchant_id', login.schoolId)
  storage.set('student_code', login.account)
  storage.set('school_sc_code', login.schoolCode)
  storage.set('bashu', usesBashuSystem ? 1 : 0)
  // The platform's own campus cards have no password.
  if (system !== platformSystem) await secrets.set('student_password', login.password)
}

/** Storage key for the remembered logins, one for each school. The login page prefills them. */
const rememberedLoginsKey = 'school_number'

/** Returns the login that the phone remembers for a school's campus cards, or undefined if there is none. */
export async function findRememberedCampusCardLogin(schoolId: Numeric) {
  const rememberedLogins = arrayOrEmpty(await secrets.get(rememberedLoginsKey))
  return rememberedLogins.find((login) => isSameNumber(login.school_id, schoolId))
}

async function getRememberedLoginsOfOtherSchools(schoolId: Numeric) {
  const rememberedLogins = arrayOrEmpty(await secrets.get(rememberedLoginsKey))
  return rememberedLogins.filter((login) => !isSameNumber(login.school_id, schoolId))
}

/** Remembers a campus card login, which replaces the remembered login for the same school. */
export async function rememberCampusCardLogin({ schoolId, account, password }: CardLogin) {
  const otherLogins = await getRememberedLoginsOfOtherSchools(schoolId)
  await secrets.set(rememberedLoginsKey, [...otherLogins, { school_id: schoolId, code: account, password }])
}

/** Deletes the campus card login that the phone remembers for a school. */
export async function forgetCampusCardLogin(schoolId: Numeric) {
  await secrets.set(rememberedLoginsKey, await getRememberedLoginsOfOtherSchools(schoolId))
}
