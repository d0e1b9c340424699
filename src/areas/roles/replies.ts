import type { Numeric } from '@/common/same'
import type { MerchantStatusRecord } from '@/records/merchant'

export interface StaffRecord {
  merchant_message_id?: Numeric
  /** What the merchant lets him do. */
  staff_auth?: unknown
}

declare module '@/api/replies' {
  interface Replies {
    /** Nothing where one never applied. */
    'merchant.Merchant_status': MerchantStatusRecord | null
    'auto_setOrder.loginStaff': StaffRecord | null
  }
}
