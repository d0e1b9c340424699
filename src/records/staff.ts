import type { Numeric } from '@/common/numeric'
import type { MerchantStatusRecord } from './merchant'

export interface StaffRecord {
  merchant_message_id?: Numeric
  /** What the merchant lets him do. */
  staff_auth?: unknown
  /** Picture of the code by which he wins members for the shop. */
  code_img?: string
}

/** Somebody wants to repair doors, in the area that is named. */
export interface RepairApplication {
  /** 0 under review, 1 approved, 2 refused. */
  status?: Numeric
  /** The name of the firm. */
  nickname?: string
  province?: string
  city?: string
  area?: string
}

declare module '@/api/replies' {
  interface Replies {
    /** Nothing where one never applied. */
    'merchant.Merchant_status': MerchantStatusRecord | null
    'auto_setOrder.loginStaff': StaffRecord | null
    /** 2 slaughterhouse, 3 cutting plant. */
    'door.merTzStatus': { new_type?: Numeric } | null
    /** Repairs doors: 0 not yet, 1 yes, 2 may not. Who has applied finds his application, too. */
    'doorRepair.checkRepairAuth': { auth?: Numeric; info?: RepairApplication | null } | null
  }
}
