import { shallowRef } from 'vue'
import { api, withErrorToast } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { CampaignRule, VoucherKind } from './campaignReplies'

/** What is told about the city's vouchers: their kinds, and the rules, which are asked for at each show. */
export function useVoucherNotes() {
  const kinds = shallowRef<VoucherKind[]>([])
  const rule = shallowRef<CampaignRule>()

  void withErrorToast(api.coupon.getConsumeType({})).then(
    (reply) => reply && (kinds.value = arrayOrEmpty(reply.data?.normal)),
  )
  async function loadRule() {
    const { code, data } = await api.coupon.getRule({})
    if (code === 1) rule.value = arrayOrEmpty(data)[0]
  }
  return { kinds, rule, loadRule }
}
