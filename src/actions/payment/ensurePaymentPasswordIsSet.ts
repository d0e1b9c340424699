import { ensureLoaded, push } from '@/runtime'
import { store } from '@/store'
import { requireLogin } from '../requireLogin'
import { $getUserInfo, waitForUserOnly } from '../user'

/**
 * Returns whether the user is logged in and has a payment password. If not, opens the login page or the page for
 * setting a payment password.
 */
export async function ensurePaymentPasswordIsSet() {
  if (!(await requireLogin())) return false
  // Reload the user's data, because the password or the balance may have changed on another phone. `$getUserInfo`
  // ignores errors, so also ensure that the store contains the data. Otherwise, the password would seem to be missing.
  const isUserLoaded = await ensureLoaded(waitForUserOnly(), $getUserInfo())
  if (!isUserLoaded) return false
  const hasPassword = Number(store.userInfo.pay_password) === 1
  if (!hasPassword) void push('pages/my/set/paypasd/paypasd')
  return hasPassword
}
