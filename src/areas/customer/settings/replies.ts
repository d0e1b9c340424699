/*
 * Adds the parameters of the account settings requests to the API's shared `RequestParams` by
 * declaration merging, with no effect at runtime.
 */
import type { Numeric } from '@/common/numeric'
declare module '@/api/replies' {
  interface RequestParams {
    'user.pay_password': { mobile: string; code: string; pay_password: string }
    'user.changUserPasswdFromUser': { oldPasswd: string; newPasswd: string }
    'user.editInfo': {
      /**
       * Each field is optional: changing the avatar sends only `image`.
       */
      mobile?: string
      image?: string
      wx_name?: string
      openid?: string
      uniacid?: string
      user_nickname?: string
      sex?: Numeric
    }
    'user.bankCardEdit': {
      cash_card_type: Numeric
      cash_bank_name: string
      cash_card_no: string
      cash_holder_name: string
      cash_mobile: string
      code: string
    }
  }
}
export {}
