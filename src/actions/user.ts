import { api } from '@/api'
import { locate } from '@/platform/location'
import type { MerchantRecord } from '@/records/merchant'
import type { UserRecord } from '@/records/user'
import { chat, store } from '@/store'
import { storage } from '@/common/storage'

const signedIn = () => Boolean(storage.get('token_mobile'))

/** Reloads the user's merchant; call it after every change to it. */
export async function $getMerchant() {
  if (!signedIn()) return false
  const { code, msg } = await api.merchant.getMerchant<unknown, MerchantRecord | null>({})
  if (code === 1) store.getMerchantInfo(msg)
  return undefined
}

/** Reloads the user; call it after every change to him: profile, password, card, balance. */
export async function $getUserInfo() {
  if (!signedIn()) return false
  const { code, data } = await api.user.userInfo<UserRecord>({})
  if (code === 1) store.getUserInfo(data)
  return undefined
}

/** Loads who is signed in. Without an answer, the next show of the app asks again. */
export async function restoreLogin() {
  const token = storage.get('token_mobile')
  if (!token || store.userInfo.id) return
  void $getMerchant()
  const { code, data } = await api.user.userInfo<UserRecord>({})
  // Meanwhile the user may have signed out, or in as somebody else.
  if (storage.get('token_mobile') !== token) return
  if (code === 1) store.login_in({ user_info: data })
  else store.login = false
  keepChatOpen()
}

export function keepChatOpen() {
  // Which side of a chat is the user's own shows only once he is known.
  if (store.login && store.userInfo.id && !chat.isOpen && !store.YDlogin) chat.openConnect()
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
  const location = await locate()
  if (location) store.getUserLocation(location)
}
