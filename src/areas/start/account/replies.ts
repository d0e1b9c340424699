/*
 * Adds the replies about signing in, the user and his merchant to the shared `Replies` interface,
 * for the type checker only.
 */
import type { MerchantRecord } from '@/records/merchant'
import type { LoginReply, UserRecord } from '@/records/user'

declare module '@/api/replies' {
  interface Replies {
    'user.login': LoginReply
    'user.userInfo': UserRecord | null
    'merchant.getMerchant': InMsg<MerchantRecord | null>
    /** `isLow` 1: the password has become too weak. */
    'user.checkUserPasswd': { isLow?: number } | null
    'user.QiniuGetToken': { token: string }
  }
}
