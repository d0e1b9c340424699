import type { Numeric } from '@/common/numeric'
import type { MerchantStatusRecord } from './merchant'

/** The signed-in user's job as an employee of a shop. */
export interface StaffRecord {
  /** Id of the shop. Empty if the user isn't an employee. */
  merchant_message_id?: Numeric
  /** Codes of the employee's permissions, separated by ",". */
  staff_auth?: unknown
  /** Image of the QR code that customers scan to become members of the shop. */
  code_img?: string
}

/** A company's application to repair doors in a certain area. */
export interface RepairApplication {
  /** 0: under review, 1: approved, 2: refused. */
  status?: Numeric
  /** Name of the company. */
  nickname?: string
  province?: string
  city?: string
  area?: string
}

declare module '@/api/replies' {
  interface Replies {
    /** The user's merchant application, or null if the user has never applied. */
    'merchant.Merchant_status': MerchantStatusRecord | null
    'auto_setOrder.loginStaff': StaffRecord | null
    /** The user's role in the beef trade. 2: slaughterhouse, 3: cutting plant. */
    'door.merTzStatus': { new_type?: Numeric } | null
    /**
     * `auth` tells whether the user can repair doors. 0: not yet, 1: yes, 2: not allowed. `info` is the user's
     * application, if there is one.
     */
    'doorRepair.checkRepairAuth': { auth?: Numeric; info?: RepairApplication | null } | null
  }
}
