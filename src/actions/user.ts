import { api, needsLogin, getErrorMessage, NoResponseError } from '@/api'
import { createRecentChanges, createStaleDataRefresher } from '@/api/staleData'
import { trackMissingData } from '@/common/failedRequests'
import { getRetryDelay } from '@/common/retry'
import { storage } from '@/common/storage'
import { getLocationWithAddress } from '@/platform/location'
import type { MerchantRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { chat, store } from '@/store'

const hasLoginToken = () => Boolean(storage.get('token_mobile'))

/**
 * Waits for a reply about the current user. Returns undefined if the user has logged out in the meantime, or if another
 * user has logged in. Use this function for all user data that the app stores:
 *
 *     const reply = await discardIfUserChanged(api.user.userInfo({}))
 */
export async function discardIfUserChanged<Answer>(request: Promise<Answer>): Promise<Answer | undefined> {
  const token = storage.get('token_mobile')
  const reply = await request
  return storage.get('token_mobile') === token ? reply : undefined
}

/** The latest saved changes to the user and the merchant, which the server's replies may not contain yet. */
const userChanges = createRecentChanges<UserRecord>()
const merchantChanges = createRecentChanges<MerchantRecord>()

/**
 * Copies fields to the store after the server has saved them. The server may return the old data for a few more
 * seconds, so reloads during this time don't overwrite the copied fields. Otherwise, the next form would be prefilled
 * with the old data, and saving that form would undo the change.
 */
export function copySavedFieldsToStore({ user = {}, merchant = {} }: { user?: UserRecord; merchant?: MerchantRecord }) {
  userChanges.add(store.userInfo, user)
  merchantChanges.add(store.merchantInfo, merchant)
  Object.assign(store.userInfo, user)
  Object.assign(store.merchantInfo, merchant)
}

/**
 * Copies the merchant from a `getMerchant` reply to the store. Also applies recently saved changes that the reply may
 * not contain yet.
 */
export function copyMerchantToStore(reply: Awaited<ReturnType<typeof api.merchant.getMerchant>>) {
  // `msg` contains the merchant's data, or a message if the user has no merchant.
  const hasMerchant = reply.msg && typeof reply.msg === 'object'
  // Despite its name, `getMerchantInfo` saves the merchant in the store.
  store.getMerchantInfo(hasMerchant ? merchantChanges.applyTo(reply.msg as MerchantRecord) : null)
}

/**
 * Loads the user's merchant into the store. Also returns the reply, which contains the reason if there is no merchant.
 */
export async function loadMerchant() {
  const requestTime = performance.now()
  const reply = await discardIfUserChanged(api.merchant.getMerchant({}))
  if (reply?.code === 1) {
    copyMerchantToStore(reply)
  } else if (reply) {
    // An error may only mean that the server is busy. The store waits for another error before it assumes that the user
    // has no merchant.
    store.handleMerchantError()
  }
  void refreshMerchantIfStale(requestTime)
  return reply
}
const refreshMerchantIfStale = createStaleDataRefresher(() => loadMerchant())

/** Reloads the user's merchant. Call this after every change to the merchant. */
export async function $getMerchant() {
  if (!hasLoginToken()) return false
  await loadMerchant()
  return undefined
}

/**
 * Loads the current user into the store again. Returns the server's reply, so that the caller can handle errors, or
 * undefined if nobody is logged in.
 */
export async function reloadUser() {
  if (!hasLoginToken()) return undefined
  const requestTime = performance.now()
  const reply = await discardIfUserChanged(api.user.userInfo({}))
  // If the reply may be stale, this loads the user once more in a few seconds.
  void refreshUserIfStale(requestTime)
  if (reply?.code === 1) store.getUserInfo(reply.data && userChanges.applyTo(reply.data))
  return reply
}

/** Reloads the user. Call this after every change to the user's profile, password, card or balance. */
export async function $getUserInfo() {
  const isLoggedIn = hasLoginToken()
  await reloadUser()
  return isLoggedIn ? undefined : false
}

const refreshUserIfStale = createStaleDataRefresher(() => $getUserInfo())

/** Loads the user into the store. Throws an error if there is no response or if the server is busy. */
async function loadUser() {
  const reply = await discardIfUserChanged(api.user.userInfo({}))
  const hasUserChanged = !reply
  if (hasUserChanged) return
  if (reply.code === 1 && reply.data?.id) {
    store.login_in({ user_info: reply.data })
  } else if (!needsLogin(reply)) {
    // The server is probably busy. Treat the error like a missing response, so that the user stays logged in.
    throw new NoResponseError(getErrorMessage(reply))
  }
  // The chat can only open now that the user's id is known.
  restoreLoginAndChat()
}

/**
 * The current attempt to restore a login. Several pages can wait for the same attempt. `userPromise` resolves as soon
 * as the user has loaded, even if the merchant is still missing.
 */
let runningRestore: { token: string; userPromise: Promise<void>; userAndMerchantPromise: Promise<void> } | undefined

/** While a retry is needed, the retry button of any page also restores the login. */
const setRetryNeeded = trackMissingData(() => restoreLogin().catch(() => {}))

/** Consecutive failures to restore the login with `token`. The app doesn't retry automatically until `pausedUntil`. */
let restoreFailures = { token: '', count: 0, pausedUntil: 0 }

/** Whether automatic attempts to restore the login with `token` are paused after a failure. */
const isLoginRestorePaused = (token?: string) =>
  restoreFailures.token === token && performance.now() < restoreFailures.pausedUntil

/** Pauses automatic attempts to restore the login. The pause gets longer with each failure. */
function pauseLoginRestoreAfterFailure(token: string) {
  setRetryNeeded(true)
  // Pages that need the user's data still send requests during a pause. Don't extend the pause if these requests fail,
  // too.
  if (isLoginRestorePaused(token)) return
  const isSameLogin = restoreFailures.token === token
  const count = isSameLogin ? restoreFailures.count + 1 : 1
  restoreFailures = { token, count, pausedUntil: performance.now() + getRetryDelay(count) }
}

/**
 * Whether the store contains the current user. Also checks `store.login`, because the store keeps the user's data after
 * the login has expired. If somebody has since logged in from another browser tab, this data may belong to another
 * user.
 */
const isCurrentUserLoaded = () => Boolean(store.login && store.userInfo.id)

/** Waits until an attempt to restore the login has ended. Pauses automatic attempts if this attempt has failed. */
async function trackLoginRestoreAttempt(token: string, attempt: Promise<unknown>) {
  try {
    await attempt
  } catch (error) {
    pauseLoginRestoreAfterFailure(token)
    throw error
  } finally {
    // If another user has logged in since then, `runningRestore` already contains that user's attempt.
    if (runningRestore?.token === token) runningRestore = undefined
  }
}

/**
 * Starts loading the user and the user's merchant, unless the store already contains them. Returns two promises: one
 * for the user alone, and one for both. Payments only wait for the first.
 */
function startLoadingUserAndMerchant(token: string) {
  const userPromise = isCurrentUserLoaded() ? Promise.resolve() : loadUser()
  const merchantPromise = store.merchantKnown ? undefined : $getMerchant()
  const userAndMerchantPromise = trackLoginRestoreAttempt(token, Promise.all([userPromise, merchantPromise]))
  // Prevent an "unhandled rejection" error if no caller waits for `userAndMerchantPromise`. Callers that do wait still
  // receive the error.
  userAndMerchantPromise.catch(() => {})
  return { token, userPromise, userAndMerchantPromise }
}

/**
 * Returns the current attempt to restore the login, or starts one. Returns undefined if there is nothing to restore.
 */
function startRestoringLoginIfNeeded() {
  const token = storage.get('token_mobile')
  if (!token || (isCurrentUserLoaded() && store.merchantKnown)) return undefined
  if (runningRestore?.token !== token) runningRestore = startLoadingUserAndMerchant(token)
  return runningRestore
}

/** Loads the current user and the user's merchant, unless the store already contains them. */
export async function restoreLogin() {
  await startRestoringLoginIfNeeded()?.userAndMerchantPromise
}

/**
 * Waits until the store contains the current user and merchant. Call this function before using `store.userInfo.id` in
 * a request or editing `store.merchantInfo`. Throws an error if there is no response.
 */
export async function waitForUser() {
  // This loads only what is still missing in the store.
  if (store.login) await restoreLogin()
}

/**
 * Waits until the store contains the current user, but not for the user's merchant. Payments use this function, so that
 * customers can pay even if their own shop doesn't load. Forms that are prefilled from the store call `waitForUser`,
 * which also waits for the merchant.
 */
export async function waitForUserOnly() {
  if (store.login && !isCurrentUserLoaded()) await startRestoringLoginIfNeeded()?.userPromise
}

/**
 * Returns the request parameter that contains the id of the user's own shop:
 * `api.merchant.GoodList({ page: 1, ...(await getOwnShopParams()) })`.
 */
export async function getOwnShopParams() {
  await waitForUser()
  // If the store contains no shop, ask the server again, because it may only have been busy before.
  if (!store.merchantInfo.id) await $getMerchant()
  return { merchant_message_id: store.merchantInfo.id }
}

/**
 * Loads the user and opens the chat connection, unless this has already been done. The app calls this function every
 * few seconds. Otherwise, a single lost response could leave the user's name and balance empty until the app restarts.
 */
export function restoreLoginAndChat() {
  if (!store.login) return
  // If all phones retried without a pause, an overloaded server could never recover.
  if (!isLoginRestorePaused(storage.get('token_mobile'))) restoreLogin().catch(() => {})
  const isChatOpenOnOtherPhone = store.YDlogin
  // The chat needs the user's id to recognize the user's own messages.
  const canOpenChat = store.userInfo.id && !chat.isOpen && !isChatOpenOnOtherPhone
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

/** Updates the user's location in the store. Keeps the last known location if the phone can't determine a new one. */
export async function $getLocation() {
  const location = await getLocationWithAddress()
  if (location) store.getUserLocation(location)
}
