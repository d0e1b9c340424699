/*
 * Checks where the redemption menu takes a merchant, and that the scanner's parser understands the
 * shop's payment URL. The menu tests put a shop into the store, let the mocked action sheet answer
 * with an index and run `openRedemptionMenu`. They then look at the calls that the mocked
 * navigation, toast and scanner recorded.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $navTo } from '@/actions/navigate'
import { api } from '@/api'
import { parseScannedCode } from '@/areas/general/scan/parseScannedCode'
import { toast } from '@/common/feedback'
import { showActionSheet } from '@/common/showActionSheet'
import { scanCode } from '@/platform/scanner'
import { push } from '@/runtime'
import { store } from '@/store'
import { getShopPaymentUrl } from './getShopPaymentUrl'
import { openRedemptionMenu } from './openRedemptionMenu'

vi.mock('@/actions/navigate', () => ({ $navTo: vi.fn() }))
vi.mock('@/common/showActionSheet', () => ({ showActionSheet: vi.fn() }))
vi.mock('@/common/feedback', () => ({ toast: vi.fn(), $Loading: vi.fn() }))
vi.mock('@/platform/scanner', () => ({ scanCode: vi.fn(async () => 'a talent') }))
// Replaces `push` alone, because the menu also needs `createPageCheck` from this module.
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), push: vi.fn() }))

// Forgets recorded calls but keeps the mock implementations. Otherwise `lastCall` could still hold
// the page or message of an earlier row where a row expects undefined.
beforeEach(() => vi.clearAllMocks())

test('the scanner opens the payment page for the shop whose QR code it reads', () => {
  const target = '/pages/publicPage/pay?merchant_id=58'
  expect(parseScannedCode(getShopPaymentUrl({ id: 58 }), ['pay'])).toEqual({ kind: 'pay', target })
})

const redeemCouponPage = '/pages/userModule/discountCoupon/verificationCode'
test.each([
  ['优惠券核销', {}, redeemCouponPage, undefined],
  ['孝心食堂核销', {}, '/pages/userModule/filialDining/verificationCode', undefined],
  ['大商超核销', { consume_status: 1, consume_type: '1' }, `${redeemCouponPage}?type=da`, undefined],
  ['大商超核销', { consume_status: 1, consume_type: 0 }, undefined, '您不是大商超店铺'],
  ['人才服务收款', { merchant_personnel: 1 }, undefined, '未开启人才服务功能'],
])('%s opens its page or explains why the shop cannot use it (%o)', async (label, shop, openedPage, message) => {
  store.getMerchantInfo({ id: 11, ...shop })
  // Finds the index by label, so these rows don't depend on the order of the menu entries.
  vi.mocked(showActionSheet).mockImplementation(async (labels) => labels.indexOf(label))
  await openRedemptionMenu()
  expect([vi.mocked($navTo).mock.lastCall?.[0], vi.mocked(toast).mock.lastCall?.[0]]).toEqual([openedPage, message])
  // The talent row has to stop before scanning: its `merchant_personnel` is 1, and the menu
  // requires 2.
  expect(scanCode).not.toHaveBeenCalled()
})

test('a shop with this permission can collect a payment from the talent portal user whose code it scans', async () => {
  const talent = { id: 101, user_img: '/a.png', user_name: '林小满' }
  const qr2user = vi.spyOn(api.talent, 'qr2user').mockResolvedValue({ code: 1, msg: '', data: talent })
  store.getMerchantInfo({ id: 11, merchant_personnel: 2 })
  // Index 4 is the fifth menu entry, 人才服务收款.
  vi.mocked(showActionSheet).mockResolvedValue(4)
  await openRedemptionMenu()
  expect(qr2user).toHaveBeenCalledWith({ url: 'a talent' })
  expect(push).toHaveBeenCalledWith('pages/userModule/talent/mine/payamount', { ...talent, merchant_id: 11 })
})
