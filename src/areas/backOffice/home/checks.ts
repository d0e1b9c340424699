/*
 * Offers a menu of things a shop can verify or collect, and starts the chosen one. Most entries
 * open a page directly, while two first check `store.merchantInfo` and show a toast if the shop
 * doesn't qualify. Collecting from a talent also scans a code and looks up its owner before the
 * payment page opens.
 */
import { $navTo } from '@/actions/navigate'
import { api, withErrorToast } from '@/api'
import { showActionSheet } from '@/common/showActionSheet'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { push, createPageCheck } from '@/runtime'
import { store } from '@/store'

const coupons = '/pages/userModule/discountCoupon/verificationCode'
const meals = '/pages/userModule/filialDining/verificationCode'

function paysVouchersOut() {
  const { consume_status, consume_type } = store.merchantInfo
  return Number(consume_status) === 1 && Number(consume_type) === 1
}

/** What a shop can write off or collect by scanning what the customer shows. */
const checks: [name: string, start: () => unknown][] = [
  ['优惠券核销', () => $navTo(coupons)],
  ['田园民宿核销', () => $navTo(meals)],
  ['孝心食堂核销', () => $navTo(meals)],
  ['大商超核销', () => (paysVouchersOut() ? $navTo(`${coupons}?type=da`) : toast('您不是大商超店铺'))],
  ['人才服务收款', collectFromTalent],
]

export async function chooseCheck() {
  const which = await showActionSheet(checks.map(([name]) => name))
  // Compare with `undefined`, because index 0 is a valid choice.
  return which === undefined ? undefined : checks[which]![1]()
}

async function collectFromTalent() {
  const { id: merchant_id, merchant_personnel } = store.merchantInfo
  if (Number(merchant_personnel) !== 2) return toast('未开启人才服务功能')
  // Created before the scan, so that a late reply doesn't open the payment page after the user has
  // left.
  const isStillHere = createPageCheck()
  const url = await scanCode()
  const reply = url && (await withErrorToast(() => api.talent.qr2user({ url })))
  if (!reply || !isStillHere()) return undefined
  const { id, user_img, user_name } = reply.data
  return push('pages/userModule/talent/mine/payamount', { id, user_img, user_name, merchant_id })
}
