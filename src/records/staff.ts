import type { Numeric } from '@/common/same'
import type { MerchantStatusRecord } from './merchant'

export interface StaffRecord {
  merchant_message_id?: Numeric
  /** What the merchant lets him do. */
  staff_auth?: unknown
  /** Picture of the code by which he wins members for the shop. */
  code_img?: string
}

declare module '@/api/replies' {
  interface Replies {
    /** Nothing where one never applied. */
    'merchant.Merchant_status': MerchantStatusRecord | null
    'auto_setOrder.loginStaff': StaffRecord | null
    /** 2 slaughterhouse, 3 cutting plant. */
    'door.merTzStatus': { new_type?: Numeric } | null
    /** Repairs doors: 0 not yet, 1 yes, 2 may not. */
    'doorRepair.checkRepairAuth': { auth?: Numeric } | null
  }
}
