/*
 * Describes how to get into the merchant and the staff pages. For each gate, `check` asks the
 * server and `answer` turns the reply into words to show, a page to open or both.
 */
import { api } from '@/api'
import type { MerchantStatusRecord } from '@/records/merchant'
import { store } from '@/store'
import type { Gate } from './enter'
import type { StaffRecord } from './replies'

const merchantForm = '/pages/my/merchans_apply/merchans_apply'
const approved = 2

/** The doors that several pages lead to. */
export const gates = {
  merchant: {
    loading: '商户验证中',
    check: () => api.merchant.Merchant_status({}),
    answer({ code, data }) {
      // A failed reply gives words only; the form is offered only after a successful one.
      if (code !== 1) return { say: '您还不是商户' }
      // `Number` accepts both 2 and '2', and a missing status becomes NaN, which doesn't match.
      if (Number(data?.status) === approved) return { to: '/pages/appmerchant/index/index' }
      return { say: '您还不是商户', to: merchantForm }
    },
  } satisfies Gate<MerchantStatusRecord | null>,

  staff: {
    loading: '验证中',
    check: () => api.auto_setOrder.loginStaff({}),
    // The code isn't looked at: without a merchant id, even a failed reply leads to the form.
    answer({ data }) {
      if (!data?.merchant_message_id) return { say: '您还不是店员', to: merchantForm }
      // The staff centre shows what this lets him do.
      store.userInfo.staff_auth = data.staff_auth
      return { to: '/pages/staff/index/index' }
    },
  } satisfies Gate<StaffRecord | null>,
}
