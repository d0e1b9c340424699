import { $navTo } from '@/actions/navigate'
import { api, withErrorToast } from '@/api'
import { showActionSheet } from '@/common/showActionSheet'
import { toast } from '@/common/feedback'
import { scanCode } from '@/platform/scanner'
import { push, createPageCheck } from '@/runtime'
import { store } from '@/store'
import { isBigSupermarket } from './isBigSupermarket'

const redeemCouponPage = '/pages/userModule/discountCoupon/verificationCode'
const redeemMealPage = '/pages/userModule/filialDining/verificationCode'

function openVoucherRedemption() {
  if (!isBigSupermarket()) return toast('您不是大商超店铺')
  return $navTo(`${redeemCouponPage}?type=da`)
}

/** Scans the payment code of a talent portal user. Then opens the page for entering the amount. */
async function collectTalentPayment() {
  const { id: merchant_id, merchant_personnel } = store.merchantInfo
  if (Number(merchant_personnel) !== 2) return toast('未开启人才服务功能')
  const isStillHere = createPageCheck()
  const url = await scanCode()
  if (!url) return undefined
  const reply = await withErrorToast(() => api.talent.qr2user({ url }))
  if (!reply || !isStillHere()) return undefined
  const { id, user_img, user_name } = reply.data
  return push('pages/userModule/talent/mine/payamount', { id, user_img, user_name, merchant_id })
}

const menuEntries: [label: string, start: () => unknown][] = [
  ['优惠券核销', () => $navTo(redeemCouponPage)],
  // Homestays are redeemed on the same page as canteen meals.
  ['田园民宿核销', () => $navTo(redeemMealPage)],
  ['孝心食堂核销', () => $navTo(redeemMealPage)],
  ['大商超核销', openVoucherRedemption],
  ['人才服务收款', collectTalentPayment],
]

/** Lets the merchant choose what to redeem or collect from a customer, and opens the page or the scanner for it. */
export async function openRedemptionMenu() {
  const index = await showActionSheet(menuEntries.map(([label]) => label))
  if (index === undefined) return undefined
  const [, start] = menuEntries[index]!
  return start()
}
