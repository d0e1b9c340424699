import { shallowRef } from 'vue'
import { api, withErrorToast } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { CampaignRule, VoucherKind } from './campaignReplies'

/**
 * Loads the city vouchers that users can win, and provides the campaign rules. The rules only load when you call
 * `loadRule`.
 */
export function useCityVoucherInfo() {
  const kinds = shallowRef<VoucherKind[]>([])
  const rule = shallowRef<CampaignRule>()

  async function loadVoucherKinds() {
    const reply = await withErrorToast(api.coupon.getConsumeType({}))
    if (reply) kinds.value = arrayOrEmpty(reply.data?.normal)
  }
  async function loadRule() {
    const { code, data } = await api.coupon.getRule({})
    const [firstRule] = arrayOrEmpty(data)
    if (code === 1) rule.value = firstRule
  }

  void loadVoucherKinds()
  return { kinds, rule, loadRule }
}
