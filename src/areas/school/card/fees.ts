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

/** Id of a school for whose fees the server has separate API methods. */
const schoolWithSeparateApi = 3428

const hasSeparateFeeApi = (schoolId: string) => isSameNumber(schoolId, schoolWithSeparateApi)

/** Returns the number of months until a billing month such as "202612". The number is negative for a past month. */
function countMonthsUntil(billingMonth: string, now: Date) {
  const year = Number(billingMonth.slice(0, 4))
  const month = Number(billingMonth.slice(-2))
  const currentMonth = now.getMonth() + 1
  return (year - now.getFullYear()) * 12 + (month - currentMonth)
}

/**
 * Returns "去缴费" (pay now) for a fee that can be paid, otherwise the reason why it can't be paid. A fee with a billing
 * month can only be paid during that month.
 */
export function getFeeStatusLabel({ status, water_month }: SchoolFee, now = new Date()) {
  if (Number(status) === 2) return '已缴费'
  if (Number(status) !== 1) return ''
  const billingMonth = toText(water_month)
  const monthsUntilBilling = billingMonth ? countMonthsUntil(billingMonth, now) : 0
  if (monthsUntilBilling < 0) return '已过期'
  return monthsUntilBilling > 0 ? '未开始' : '去缴费'
}

/** Loads all fees that a school charges one student. */
export function loadStudentFees(schoolId: string, studentNumber: string) {
  const searchFees = hasSeparateFeeApi(schoolId) ? api.school.searchPaymentOrderJlb : api.school.searchPaymentOrderb
  return searchFees({ merchant_id: schoolId, name: studentNumber })
}

export const sortUnpaidFeesFirst = (fees: SchoolFee[]) =>
  fees.toSorted((fee, otherFee) => Number(fee.status) - Number(otherFee.status))

export function loadFeeDetails(schoolId: string, feeId: string) {
  const getFee = hasSeparateFeeApi(schoolId) ? api.school.getPaymentDetailJlb : api.school.getPaymentDetail
  return getFee({ payment_orderid: feeId })
}

/**
 * Pays the fees of a school. `startPayment(fee)` opens the payment sheet, which calls `payFee` when the user has chosen
 * a payment method. For the school with separate API methods, `startPayment` opens WeChat immediately.
 */
export function useFeePayment(schoolId: string, getSchool: () => ShopRecord | null | undefined) {
  const selectedFee = ref<SchoolFee>({})
  const isPaymentSheetOpen = ref(false)
  const requiresMiniProgram = () => Number(getSchool()?.pay_type) === 2

  const payFee = createPayHandler({
    order() {
      const { id, merchant_id, total_fee } = selectedFee.value
      const school = getSchool()
      // Don't pay without the school's record, because the record says which account receives the money.
      if (!school) return void toast('学校信息加载失败，请稍后再试')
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
    if (hasSeparateFeeApi(schoolId)) await payFeeWithSeparateApi(PayType.weChat)
    else isPaymentSheetOpen.value = true
  }
  return { selectedFee, isPaymentSheetOpen, payFee, startPayment }
}

/**
 * Returns the storage key for the remembered student number of a school. The key is the school's id, which comes from a
 * link. Returns undefined if the id isn't a number, because it could be the storage key of an unrelated value.
 */
const findStudentNumberKey = (schoolId: string) => (/^\d+$/.test(schoolId) ? (schoolId as `${number}`) : undefined)

/** Returns the student number that the phone remembers for a school, or an empty text if there is none. */
export function getRememberedStudentNumber(schoolId: string) {
  const key = findStudentNumberKey(schoolId)
  const remembered = key && storage.get(key)
  return remembered && isSameNumber(remembered.merchant_id, schoolId) ? remembered.name : ''
}

/** Remembers a student number for a school. An empty text removes the remembered number. */
export function setRememberedStudentNumber(schoolId: string, studentNumber: string) {
  const key = findStudentNumberKey(schoolId)
  if (!key) return
  if (studentNumber) storage.set(key, { name: studentNumber, merchant_id: schoolId })
  else storage.remove(key)
}
