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

/** Merchant id of the one school that has separate API methods for its fees and their payment. */
const schoolWithSeparateApi = 3428

const hasSeparateApi = (schoolId: string) => isSameNumber(schoolId, schoolWithSeparateApi)

/** Returns how many months lie between now and a billing month such as "202612". Past months are negative. */
function countMonthsUntil(billingMonth: string, now: Date) {
  const year = Number(billingMonth.slice(0, 4))
  const month = Number(billingMonth.slice(-2))
  const currentMonth = now.getMonth() + 1
  return (year - now.getFullYear()) * 12 + (month - currentMonth)
}

/**
 * Returns "去缴费" (pay now) for a fee that can be paid, otherwise the status of the fee. A fee with a billing month can
 * only be paid during that month.
 */
export function getFeeStatusLabel({ status, water_month }: SchoolFee, now = new Date()) {
  if (Number(status) === 2) return '已缴费'
  if (Number(status) !== 1) return ''
  const billingMonth = toText(water_month)
  const monthsUntilBilling = billingMonth ? countMonthsUntil(billingMonth, now) : 0
  if (monthsUntilBilling < 0) return '已过期'
  return monthsUntilBilling > 0 ? '未开始' : '去缴费'
}

/** Loads the fees that a school charges a student. */
export function loadStudentFees(schoolId: string, studentNumber: string) {
  const searchFees = hasSeparateApi(schoolId) ? api.school.searchPaymentOrderJlb : api.school.searchPaymentOrderb
  return searchFees({ merchant_id: schoolId, name: studentNumber })
}

export const sortUnpaidFeesFirst = (fees: SchoolFee[]) =>
  fees.toSorted((fee, otherFee) => Number(fee.status) - Number(otherFee.status))

export function loadFeeDetails(schoolId: string, feeId: string) {
  const getFee = hasSeparateApi(schoolId) ? api.school.getPaymentDetailJlb : api.school.getPaymentDetail
  return getFee({ payment_orderid: feeId })
}

/**
 * Pays the fees of a school, one at a time. `startPayment(fee)` opens the payment sheet, which then calls `payFee`. The
 * school with the separate API has only one payment method, so its payment starts without the sheet.
 */
export function useFeePayment(schoolId: string, getSchool: () => ShopRecord | null | undefined) {
  const selectedFee = ref<SchoolFee>({})
  const isPaymentSheetOpen = ref(false)
  const requiresMiniProgram = () => Number(getSchool()?.pay_type) === 2

  const payFee = createPayHandler({
    order() {
      const { id, merchant_id, total_fee } = selectedFee.value
      const school = getSchool()
      // The school's record says which account receives the money.
      if (!school) return void toast('学校的信息没有加载出来，请稍后再试')
      const order = {
        order_type: OrderKind.schoolFee,
        shop_id: merchant_id ?? schoolId,
        payment_id: id,
        school_sc_code: school.school_code,
      }
      if (!requiresMiniProgram()) return { ...order, pay_mode: 'app' }
      return { ...order, pay_mode: 'wx', money: total_fee, pay_url: '/api/index/doPay' }
    },
    weChatInApp: () => !requiresMiniProgram(),
    send: api.payment.doPay,
    next: pageUrl('pages/publicPage/successpay'),
    statusPage: () =>
      pageUrl('pages/userModule/school/tuitionfees/payfees', { id: selectedFee.value.id, merchant_id: schoolId }),
    statusPageName: '账单',
  })
  const payFeeWithSeparateApi = createPayHandler({
    order: () => ({ orderid: selectedFee.value.id, openid: store.userInfo.openid ?? '', jlb: 'jlb' }),
    checkUnpaid: api.payment.CZ_doPay,
  })

  async function startPayment(fee: SchoolFee) {
    selectedFee.value = fee
    if (hasSeparateApi(schoolId)) await payFeeWithSeparateApi(PayType.weChat)
    else isPaymentSheetOpen.value = true
  }
  return { selectedFee, isPaymentSheetOpen, payFee, startPayment }
}

/**
 * Returns the storage key for the remembered student number of a school, which is the school's id. Returns undefined
 * unless the id is a number, because the id comes from a link and could be the storage key of an unrelated value.
 */
const toStudentNumberKey = (schoolId: string) => (/^\d+$/.test(schoolId) ? (schoolId as `${number}`) : undefined)

/** Returns the student number that the user has chosen to remember for a school, or an empty text. */
export function getRememberedStudentNumber(schoolId: string) {
  const key = toStudentNumberKey(schoolId)
  const remembered = key && storage.get(key)
  return remembered && isSameNumber(remembered.merchant_id, schoolId) ? remembered.name : ''
}

/** Remembers a student number for a school. An empty number removes the remembered one. */
export function setRememberedStudentNumber(schoolId: string, studentNumber: string) {
  const key = toStudentNumberKey(schoolId)
  if (!key) return
  if (studentNumber) storage.set(key, { name: studentNumber, merchant_id: schoolId })
  else storage.remove(key)
}
