import { ref } from 'vue'
import { createPayHandler } from '@/actions/createPayHandler'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { ShopRecord } from '@/records/merchant'
import { OrderKind } from '@/records/orderKind'
import { PayType } from '@/records/payType'
import { pageUrl } from '@/runtime'
import { store } from '@/store'
import type { SchoolFee } from './records'

/** It has its fees and their payment to itself. */
const apart = 3428

const monthOf = (date: Date) => date.getFullYear() * 12 + date.getMonth()

/** What can be done with a fee, or how it stands: some are paid in their month alone. */
export function feeAction({ status, water_month }: SchoolFee, now = new Date()) {
  if (Number(status) !== 1) return Number(status) === 2 ? '已缴费' : ''
  const text = toText(water_month)
  const ahead = text ? Number(text.slice(0, 4)) * 12 + Number(text.slice(-2)) - 1 - monthOf(now) : 0
  return ahead < 0 ? '已过期' : ahead > 0 ? '未开始' : '去缴费'
}

export const findFees = (merchant_id: string, name: string) =>
  (isSameNumber(merchant_id, apart) ? api.school.searchPaymentOrderJlb : api.school.searchPaymentOrderb)({
    merchant_id,
    name,
  })
/** The unpaid first. */
export const inFeeOrder = (fees: SchoolFee[]) =>
  fees.toSorted((one, other) => Number(one.status) - Number(other.status))

export const loadFee = (merchant_id: string, payment_orderid: string) =>
  (isSameNumber(merchant_id, apart) ? api.school.getPaymentDetailJlb : api.school.getPaymentDetail)({ payment_orderid })

/** Pays a school's fees, one after the other: `start(fee)` asks how, where there is a choice. */
export function useFeePayment(merchant: string, school: () => ShopRecord | null | undefined) {
  const fee = ref<SchoolFee>({})
  const asking = ref(false)
  const result = pageUrl('pages/publicPage/successpay')
  const look = () => pageUrl('pages/userModule/school/tuitionfees/payfees', { id: fee.value.id, merchant_id: merchant })

  const pay = createPayHandler({
    order() {
      const { id, merchant_id, total_fee } = fee.value
      const record = school()
      // It says whose account the money goes to.
      if (!record) return void toast('学校的信息没有加载出来，请稍后再试')
      const { pay_type, school_code } = record
      const common = {
        order_type: OrderKind.schoolFee,
        shop_id: merchant_id ?? merchant,
        payment_id: id,
        school_sc_code: school_code,
      }
      return Number(pay_type) === 2
        ? { ...common, pay_mode: 'wx', money: total_fee, pay_url: '/api/index/doPay' }
        : { ...common, pay_mode: 'app' }
    },
    weChatInApp: () => Number(school()?.pay_type) !== 2,
    send: api.payment.doPay,
    next: result,
    statusPage: look,
    statusPageName: '账单',
  })
  const payApart = createPayHandler({
    order: () => ({ orderid: fee.value.id, openid: store.userInfo.openid ?? '', jlb: 'jlb' }),
    checkUnpaid: api.payment.CZ_doPay,
  })

  async function start(chosen: SchoolFee) {
    fee.value = chosen
    if (!isSameNumber(merchant, apart)) return void (asking.value = true)
    await payApart(PayType.weChat)
  }
  return { fee, asking, pay, start }
}

/** Ids alone: anything else in an address could be the name of what the phone keeps besides. */
const placeOf = (school: string) => (/^\d+$/.test(school) ? (school as `${number}`) : undefined)

/** The pupil's number that is remembered for a school. */
export function rememberedNumber(school: string) {
  const place = placeOf(school)
  const kept = place && storage.get(place)
  return kept && isSameNumber(kept.merchant_id, school) ? kept.name : ''
}

/** Without a number the school's is forgotten. */
export function rememberNumber(school: string, name: string) {
  const place = placeOf(school)
  if (place && name) storage.set(place, { name, merchant_id: school })
  else if (place) storage.remove(place)
}
