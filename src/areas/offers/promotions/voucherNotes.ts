import { shallowRef } from 'vue'
import { api, ask } from '@/api'
import { listOf } from '@/common/given'
import type { CampaignRule, VoucherKind } from './campaignReplies'

/** What is told about the city's vouchers: their kinds, and the rules, which are asked for at each show. */
export function useVoucherNotes() {
  const kinds = shallowRef<VoucherKind[]>([])
  const rule = shallowRef<CampaignRule>()

  void ask(api.coupon.getConsumeType({})).then((reply) => reply && (kinds.value = listOf(reply.data?.normal)))
  async function loadRule() {
    const { code, data } = await api.coupon.getRule({})
    if (code === 1) rule.value = listOf(data)[0]
  }
  return { kinds, rule, loadRule }
}
