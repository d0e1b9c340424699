import { api, needsLogin, getErrorMessage, NoResponseError } from '@/api'
import { getLocationWithAddress } from '@/platform/location'
import { chat, store } from '@/store'
import { getRetryDelay } from '@/common/retry'
import { storage } from '@/common/storage'
import { registerRetry } from '@/common/failedRequests'

const signedIn = () => Boolean(storage.get('token_mobile'))

/**
 * An answer about the signed-in user; nothing if he has signed out before it came, or somebody else in. Whatever is
 * kept of a user goes through here:
 *
 *     const reply = await own(api.user.userInfo({}))
 */
export async function discardIfUserChanged<Answer>(call: Promise<Answer>): Promise<Answer | undefined> {
  const token = storage.get('token_mobile')
  const answer = await call
  return storage.get('token_mobile') === token ? answer : undefined
}

/** Loads the user's merchant, and gives back the answer: it says why there is none. */
export async function loadMerchant() {
  const reply = await discardIfUserChanged(api.merchant.getMerchant({}))
  // For a user without a merchant, `msg` is a text.
  if (reply?.code === 1) store.getMerchantInfo(typeof reply.msg === 'object' ? reply.msg : null)
  else if (reply) store.refuseMerchant()
  return reply
}

/** Reloads the user's merchant; call it after every change to it. */
export async function $getMerchant() {
  if (!signedIn()) return false
  await loadMerchant()
  return undefined
}

/** Reloads the user; call it after every change to him: profile, password, card, balance. */
export async function $getUserInfo() {
  if (!signedIn()) return false
  const reply = await discardIfUserChanged(api.user.userInfo({}))
  if (reply?.code === 1) store.getUserInfo(reply.data)
  return undefined
}

async function loadUser() {
  const reply = await discardIfUserChanged(api.user.userInfo({}))
  if (!reply) return
  if (reply.code === 1 && reply.data?.id) store.login_in({ user_info: reply.data })
  // Whose login has ended is noted elsewhere; all else says nothing about who he is.
  else if (!needsLogin(reply)) throw new NoResponseError(getErrorMessage(reply))
  restoreLoginAndChat()
}

let restoring: { token: string; done: Promise<unknown> } | undefined
/** "重试" on any page asks for it, too. */
const isMissing = registerRetry(() => restoreLogin().catch(() => {}))
/** How often in a row it has failed for a login, and until when the app leaves the server in peace. */
let failed = { token: '', times: 0, until: 0 }
function noteFailure(token: string) {
  isMissing(true)
  // Pages have asked meanwhile, which makes nobody wait longer.
  if (failed.token === token && performance.now() < failed.until) return
  const times = failed.token === token ? failed.times + 1 : 1
  failed = { token, times, until: performance.now() + getRetryDelay(times) }
}

/** Loads who is signed in and which merchant is his, as far as that isn't known. */
export async function restoreLogin() {
  const token = storage.get('token_mobile')
  if (!token || (store.userInfo.id && store.merchantKnown)) return
  if (restoring?.token !== token) {
    const done = Promise.all([store.userInfo.id || loadUser(), store.merchantKnown || $getMerchant()])
    done.catch(() => noteFailure(token))
    const mine = { token, done: done.finally(() => restoring === mine && (restoring = undefined)) }
    restoring = mine
  }
  await restoring.done
}

/**
 * Waits until it is known who is signed in. Pages that send `store.userInfo.id` or edit `store.merchantInfo` await it
 * first; without an answer it ends them like any request.
 */
export const waitForUser = async () => void (store.login && (await restoreLogin()))

/** Says in a request whose shop it is about: `api.merchant.GoodList({ page: 1, ...(await getOwnShopParams()) })`. */
export async function getOwnShopParams() {
  await waitForUser()
  // A server that was busy may have said that he has none.
  if (!store.merchantInfo.id) await $getMerchant()
  return { merchant_message_id: store.merchantInfo.id }
}

/** Looks after the login and the chat for as long as the app runs. */
export function restoreLoginAndChat() {
  if (!store.login) return
  // An answer that was lost at the start must not leave him without his name and money until the app is closed. But a server
  // that is down would never come back if all phones asked it without a pause.
  const rests = failed.token === storage.get('token_mobile') && performance.now() < failed.until
  if (!rests) restoreLogin().catch(() => {})
  // Which side of a chat is the user's own shows only once he is known.
  if (store.userInfo.id && !chat.isOpen && !store.YDlogin) chat.openConnect()
}

/** Notes that the user looked at a goods. */
export function $historyAdd(goodId: number | string) {
  if (store.userInfo.id) void api.user.GoodHistoryAdd({ user_id: store.userInfo.id, good_id: goodId })
}

/** Notes that the user visited a shop. */
export function $MerchantAccessAdd(merchantId: number | string) {
  if (!signedIn() || !store.userInfo.id) return
  void api.merchant.MerchantAccessAdd({ user_id: store.userInfo.id, merchant_message_id: merchantId })
}

/** Finds out where the phone is. The stored place stays when it can't be found. */
export async function $getLocation() {
  const location = await getLocationWithAddress()
  if (location) store.getUserLocation(location)
}
