import { $navTo } from '@/actions/navigate'
import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { showActionSheet } from '@/common/showActionSheet'
import { scanCode } from '@/platform/scanner'
import { push, createPageCheck } from '@/runtime'
import { store } from '@/store'
import { isMerchantBigSupermarket } from './isMerchantBigSupermarket'

const redeemCouponPage = '/pages/userModule/discountCoupon/verificationCode'
const redeemMealPage = '/pages/userModule/filialDining/verificationCode'

/** Opens the page for redeeming city vouchers, or explains that only big supermarkets (大商超) can redeem them. */
function openCityVoucherRedemption() {
  if (!isMerchantBigSupermarket()) return toast('您不是大商超店铺')
  // With `type=da`, the coupon page redeems city vouchers.
  return $navTo(`${redeemCouponPage}?type=da`)
}

/** Scans the payment code of a talent portal user, and opens the page where the merchant enters the amount. */
async function scanTalentPaymentCode() {
  const { id: merchant_id, merchant_personnel } = store.merchantInfo
  const canAcceptTalentPayments = Number(merchant_personnel) === 2
  if (!canAcceptTalentPayments) return toast('未开启人才服务功能')
  const isStillHere = createPageCheck()
  const scannedUrl = await scanCode()
  if (!scannedUrl) return undefined
  // Find the user to whom the QR code belongs.
  const reply = await withErrorToast(() => api.talent.qr2user({ url: scannedUrl }))
  if (!reply || !isStillHere()) return undefined
  const { id, user_img, user_name } = reply.data
  return push('pages/userModule/talent/mine/payamount', { id, user_img, user_name, merchant_id })
}

const menuEntries = [
  { label: '优惠券核销', onChoose: () => $navTo(redeemCouponPage) },
  // Merchants redeem homestay bookings on the same page as canteen meals.
  { label: '田园民宿核销', onChoose: () => $navTo(redeemMealPage) },
  { label: '孝心食堂核销', onChoose: () => $navTo(redeemMealPage) },
  { label: '大商超核销', onChoose: openCityVoucherRedemption },
  { label: '人才服务收款', onChoose: scanTalentPaymentCode },
]

/** Shows a menu of everything that a merchant can redeem for customers, such as coupons, and opens the chosen entry. */
export async function openRedemptionMenu() {
  const labels = menuEntries.map(({ label }) => label)
  const chosenIndex = await showActionSheet(labels)
  if (chosenIndex === undefined) return undefined
  return menuEntries[chosenIndex]!.onChoose()
}
