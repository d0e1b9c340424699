/*
 * Adds the replies and parameters of the account requests to the shared API types, keyed by group
 * and method name. It declares types only and has no effect at runtime.
 */
import type { Numeric } from '@/common/numeric'
import type { MerchantRecord } from '@/records/merchant'
import type { LoginReply, UserRecord } from '@/records/user'

declare module '@/api/replies' {
  interface Replies {
    'user.login': LoginReply
    'user.userInfo': UserRecord | null
    'merchant.getMerchant': MsgPayload<MerchantRecord | null>
    /** `isLow` is 1 if the password doesn't meet the current rules. */
    'user.checkUserPasswd': { isLow?: number } | null
    'user.QiniuGetToken': { token: string }
  }

  // The phone number is called `mobile` in some requests and `phone` in others, so check the name
  // for each one.
  interface RequestParams {
    'user.login': { mobile: string; password: string; openid?: string }
    'user.setCid': { cid: string }
    'user.register_test': { phone: string }
    'user.sendSms': { mobile: Numeric }
    'user.code_test': { phone: string; code: string }
    'user.register': { phone: string; password: string; code: string }
    'user.forget_password': { mobile: string; code: string; password: string }
  }
}
