import type { Numeric } from '@/common/numeric'
import type { MerchantListRow } from '@/records/merchant'
import type { Registration, TalentApplication, TalentBill, TalentService, TalentUser } from './records'

declare module '@/api/replies' {
  interface Replies {
    'talent.login': { token: string }
    'talent.getUser': { user?: TalentUser | null; apply?: TalentApplication[] | null } | null
    /** Returns a new payment code for the user to show in a shop. `url` is the code's text. */
    'talent.user': { url: string }
    'talent.getClassifyList': { classify?: TalentService[] | null } | null
    /** Returns a service, its sub-services in `upper`, and the user's own applications for the service in `user`. */
    'talent.getClassifyDetail': {
      classify?: TalentService | null
      upper?: TalentService[] | null
      user?: TalentApplication[] | null
    } | null
    'talent.getUserApply': (Partial<Registration> & { status?: Numeric }) | null
    'talent.getMerchantList': MerchantListRow[] | null
    'talent.getPersonnelOrder': TalentBill[] | null
  }

  interface RequestParams {
    'talent.login': { user_account: string; password: string }
    'talent.getClassifyDetail': { id: Numeric }
    'talent.getPersonnelOrder': { merchant_id: Numeric; start_time: string; end_time: string }
    'talent.merchant_scan': { merchant_id: Numeric; total_fee: string; user_id: Numeric }
    'talent.Feedback': { content: string }
    'talent.verMobile': { mobile: string; code: string; account: string }
    'talent.editPass': { mobile: string; account: string; pass: string }
    'talent.ApplyComment': { id: Numeric; comment: Numeric; comment_text: string }
    'talent.sendSms': { mobile: string }
    'talent.Apply': {
      id: Numeric
      apply_id: Numeric
      all_img: string[]
      remarks: string
      apply_name: string
      apply_mobile: string
      apply_address: string
    }
    'talent.PersonnelDoPay': { merchant_id: Numeric; total_fee: string }
    'talent.PersonnelUserApply': Registration
    /** The nearest shops that accept the talent wallet, or those with a certain tag. */
    'talent.getMerchantList':
      | { latitude: Numeric; longitude: Numeric; page: Numeric; number: string; order_by: string }
      | { personnel_tag: string; keyword: string; page: Numeric; number: string; order_by: string }
  }
}
