import { shallowRef } from 'vue'
import { api, withErrorToast } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { CampaignRule, VoucherKind } from './campaignReplies'

/**
 * Loads the kinds of city vouchers that users can win. Call `loadRule` each time the user sees the page, to load the
 * current rules of the campaign.
 */
export function useCityVoucherInfo() {
  const kinds = shallowRef<VoucherKind[]>([])
  const rule = shallowRef<CampaignRule>()

  async function loadKinds() {
    const reply = await withErrorToast(api.coupon.getConsumeType({}))
    if (reply) kinds.value = arrayOrEmpty(reply.data?.normal)
  }
  async function loadRule() {
    const { code, data } = await api.coupon.getRule({})
    if (code === 1) rule.value = arrayOrEmpty(data)[0]
  }

  void loadKinds()
  return { kinds, rule, loadRule }
}
