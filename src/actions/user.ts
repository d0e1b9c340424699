import { api, needsLogin, getErrorMessage, NoResponseError } from '@/api'
import { getLocationWithAddress } from '@/platform/location'
import { chat, store } from '@/store'
import { getRetryDelay } from '@/common/retry'
import { storage } from '@/common/storage'
import { trackMissingData } from '@/common/failedRequests'

const hasLoginToken = () => Boolean(storage.get('token_mobile'))

/**
 * Waits for a reply about the current user. Returns undefined if the user has logged out in the meantime, or if another
 * user has logged in. Use this for all user data that the app keeps:
 *
 *     const reply = await discardIfUserChanged(api.user.userInfo({}))
 */
export async function discardIfUserChanged<Answer>(request: Promise<Answer>): Promise<Answer | undefined> {
  const token = storage.get('token_mobile')
  const reply = await request
  return storage.get('token_mobile') === token ? reply : undefined
}

/** Loads the user's merchant into the store. Also returns the reply, which says why there is none. */
export async function loadMerchant() {
  const reply = await discardIfUserChanged(api.merchant.getMerchant({}))
  if (reply?.code === 1) {
    // `msg` contains the merchant, or a text if the user has none.
    store.getMerchantInfo(typeof reply.msg === 'object' ? reply.msg : null)
  } else if (reply) {
    // A busy server returns an error, too. The store waits for a second error before it assumes that there is no
    // merchant.
    store.refuseMerchant()
  }
  return reply
}

/** Reloads the user's merchant. Call this after every change to the merchant. */
export async function $getMerchant() {
  if (!hasLoginToken()) return false
  await loadMerchant()
  return undefined
}

/** Reloads the user. Call this after every change to the user's profile, password, card or balance. */
export async function $getUserInfo() {
  if (!hasLoginToken()) return false
  const reply = await discardIfUserChanged(api.user.userInfo({}))
  if (reply?.code === 1) store.getUserInfo(reply.data)
  return undefined
}

async function loadUser() {
  const reply = await discardIfUserChanged(api.user.userInfo({}))
  if (!reply) return
  if (reply.code === 1 && reply.data?.id) {
    store.login_in({ user_info: reply.data })
  } else if (!needsLogin(reply)) {
    // The server is probably busy. Treat this like a missing response, so that the user stays logged in.
    throw new NoResponseError(getErrorMessage(reply))
  }
  restoreLoginAndChat()
}

/** The current attempt to restore a login. Several pages can wait for the same attempt. */
let runningRestore: { token: string; promise: Promise<unknown> } | undefined

/** Lets the retry button of any page restore the login, too. */
const setRetryNeeded = trackMissingData(() => restoreLogin().catch(() => {}))

/** Consecutive failures to restore a login. Automatic retries pause until `pausedUntil`. */
let failures = { token: '', count: 0, pausedUntil: 0 }

const isRestorePaused = (token?: string) => failures.token === token && performance.now() < failures.pausedUntil

function recordRestoreFailure(token: string) {
  setRetryNeeded(true)
  // During a pause, only pages that need the user send requests. Their failures must not make the pause longer.
  if (isRestorePaused(token)) return
  const count = failures.token === token ? failures.count + 1 : 1
  failures = { token, count, pausedUntil: performance.now() + getRetryDelay(count) }
}

/** Loads the current user and the user's merchant, unless the store already contains them. */
export async function restoreLogin() {
  const token = storage.get('token_mobile')
  const isRestored = store.userInfo.id && store.merchantKnown
  if (!token || isRestored) return
  if (runningRestore?.token !== token) {
    const loading = Promise.all([
      store.userInfo.id ? undefined : loadUser(),
      store.merchantKnown ? undefined : $getMerchant(),
    ])
    loading.catch(() => recordRestoreFailure(token))
    const restore = {
      token,
      promise: loading.finally(() => {
        // Keep the attempt of another user who has logged in meanwhile.
        if (runningRestore === restore) runningRestore = undefined
      }),
    }
    runningRestore = restore
  }
  await runningRestore.promise
}

/**
 * Waits until the store contains the current user and merchant. Call this before using `store.userInfo.id` in a request
 * or editing `store.merchantInfo`. Throws an error if there is no response, which ends the calling function.
 */
export async function waitForUser() {
  if (store.login) await restoreLogin()
}

/**
 * Returns the request parameter with the id of the user's own shop:
 * `api.merchant.GoodList({ page: 1, ...(await getOwnShopParams()) })`.
 */
export async function getOwnShopParams() {
  await waitForUser()
  // A busy server may have said before that the user has no shop.
  if (!store.merchantInfo.id) await $getMerchant()
  return { merchant_message_id: store.merchantInfo.id }
}

/**
 * Loads the user and opens the chat connection if either is missing. The app calls this every few seconds, so that a
 * lost response at startup doesn't hide the user's name and balance until the next start.
 */
export function restoreLoginAndChat() {
  if (!store.login) return
  // If all phones retried without a pause, a server that is down could never recover.
  if (!isRestorePaused(storage.get('token_mobile'))) restoreLogin().catch(() => {})
  // The chat needs the user's id to tell the user's own messages from those of others.
  const canOpenChat = store.userInfo.id && !chat.isOpen && !store.YDlogin
  if (canOpenChat) chat.openConnect()
}

/** Adds a product to the user's browsing history. */
export function $historyAdd(goodId: number | string) {
  if (store.userInfo.id) void api.user.GoodHistoryAdd({ user_id: store.userInfo.id, good_id: goodId })
}

/** Tells the server that the user has visited a shop. */
export function $MerchantAccessAdd(merchantId: number | string) {
  if (!hasLoginToken() || !store.userInfo.id) return
  void api.merchant.MerchantAccessAdd({ user_id: store.userInfo.id, merchant_message_id: merchantId })
}

/** Updates the user's location. Keeps the last known location if the phone can't determine a new one. */
export async function $getLocation() {
  const location = await getLocationWithAddress()
  if (location) store.getUserLocation(location)
}
