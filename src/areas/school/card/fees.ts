import { computed, ref } from 'vue'
import { createPayHandler } from '@/actions/payment/createPayHandler'
import { api } from '@/api'
import { toText } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { ShopRecord } from '@/records/merchant'
import { OrderKind } from '@/records/orderKind'
import { PayType } from '@/records/payType'
import { pageUrl } from '@/runtime'
import { store } from '@/store'
import { SchoolFeeStatus, type SchoolFee } from './records'

/** Id of the only school that has its own API methods for fees. The names of these methods end with "Jlb". */
const separateFeeApiSchoolId = 3428

const hasSeparateFeeApi = (schoolId: string) => isSameNumber(schoolId, separateFeeApiSchoolId)

/** Returns the number of months until a billing month such as "202612". The result is negative for a past month. */
function countMonthsUntilBilling(billingMonth: string, now: Date) {
  const year = Number(billingMonth.slice(0, 4))
  const month = Number(billingMonth.slice(-2))
  const currentMonth = now.getMonth() + 1
  return (year - now.getFullYear()) * 12 + (month - currentMonth)
}

/** Returns the month of a fee as text, such as "2026年12月". Returns an empty string for a fee without a month. */
export function formatBillingMonth({ water_month }: SchoolFee) {
  const [, year, month] = /^(\d{4}).*(\d{2})$/.exec(toText(water_month)) ?? []
  return year && month ? `${year}年${Number(month)}月` : ''
}

/**
 * Returns "去缴费" (pay now) if the user can pay the fee, otherwise why not, such as "已过期" (expired). A fee with a
 * billing month can only be paid during that month.
 */
export function getSchoolFeeStatusLabel({ status, water_month }: SchoolFee, now = new Date()) {
  if (Number(status) === SchoolFeeStatus.paid) return '已缴费'
  if (Number(status) !== SchoolFeeStatus.unpaid) return ''
  const billingMonth = toText(water_month)
  const monthsUntilBilling = billingMonth ? countMonthsUntilBilling(billingMonth, now) : 0
  if (monthsUntilBilling < 0) return '已过期'
  if (monthsUntilBilling > 0) return '未开始'
  return '去缴费'
}

/** Loads all fees that a school charges a student. */
export function loadStudentFees(schoolId: string, studentNumber: string) {
  const fetchFees = hasSeparateFeeApi(schoolId) ? api.school.searchPaymentOrderJlb : api.school.searchPaymentOrderb
  // The API expects the student number in `name`.
  return fetchFees({ merchant_id: schoolId, name: studentNumber })
}

/** Sorts unpaid fees, which have status 1, before paid fees, which have status 2. */
export const sortUnpaidFeesFirst = (fees: SchoolFee[]) =>
  fees.toSorted((fee, otherFee) => Number(fee.status) - Number(otherFee.status))

export function loadSchoolFee(schoolId: string, feeId: string) {
  const fetchFee = hasSeparateFeeApi(schoolId) ? api.school.getPaymentDetailJlb : api.school.getPaymentDetail
  return fetchFee({ payment_orderid: feeId })
}

interface SchoolFeeSource {
  getSchool: () => ShopRecord | null | undefined
  /** Returns the fees that the page shows. */
  getFees: () => SchoolFee[]
}

/**
 * Lets the user pay a school's fees. `startFeePayment(fee)` opens the payment sheet, which calls `payFee` with the
 * chosen payment method. One school has its own payment API and is always paid with WeChat. For this school,
 * `startFeePayment` opens WeChat right away.
 */
export function useSchoolFeePayment(schoolId: string, { getSchool, getFees }: SchoolFeeSource) {
  const selectedFeeId = ref<SchoolFee['id']>()
  const selectedFee = computed(() => getFees().find(({ id }) => id === selectedFeeId.value) ?? {})
  // Another parent may have paid the fee in the meantime.
  const isUnpaid = () => Number(selectedFee.value.status) === SchoolFeeStatus.unpaid
  const isPaymentSheetOpen = ref(false)
  // `pay_type` 2 means that parents pay the school in the operator's WeChat mini program.
  const requiresMiniProgram = () => Number(getSchool()?.pay_type) === 2

  const statusPageOptions = {
    statusPage: () =>
      pageUrl('pages/userModule/school/tuitionfees/payfees', { id: selectedFee.value.id, merchant_id: schoolId }),
    statusPageName: '账单',
  }

  const payFee = createPayHandler({
    order() {
      if (!isUnpaid()) return undefined
      const { id, merchant_id, total_fee } = selectedFee.value
      const school = getSchool()
      // Don't pay without the school's record, which determines the account that receives the money.
      if (!school) return '学校信息加载失败，请稍后再试'
      const order = {
        order_type: OrderKind.schoolFee,
        shop_id: merchant_id ?? schoolId,
        payment_id: id,
        school_sc_code: school.school_code,
      }
      if (!requiresMiniProgram()) return { ...order, pay_mode: 'app' }
      // The mini program sends the payment request to `pay_url`.
      return { ...order, pay_mode: 'wx', money: total_fee, pay_url: '/api/index/doPay' }
    },
    weChatInApp: () => !requiresMiniProgram(),
    send: api.payment.doPay,
    next: pageUrl('pages/publicPage/successpay'),
    ...statusPageOptions,
  })
  const payFeeWithSeparateApi = createPayHandler({
    // `jlb` tells the server that the order is for the school that has its own payment API.
    order: () =>
      isUnpaid() ? { orderid: selectedFee.value.id, openid: store.userInfo.openid ?? '', jlb: 'jlb' } : undefined,
    checkUnpaid: api.payment.CZ_doPay,
    ...statusPageOptions,
  })

  async function startFeePayment(fee: SchoolFee) {
    selectedFeeId.value = fee.id
    if (hasSeparateFeeApi(schoolId)) await payFeeWithSeparateApi(PayType.weChat)
    else isPaymentSheetOpen.value = true
  }
  return { selectedFee, isPaymentSheetOpen, payFee, startFeePayment }
}

/**
 * Whether a school id from a link can be used as a storage key. An id that isn't a number could be the key of an
 * unrelated value, such as "token_mobile".
 */
const isSafeStorageKey = (schoolId: string): schoolId is `${number}` => /^\d+$/.test(schoolId)

/** Returns the student number that the phone remembers for a school, or an empty string if there is none. */
export function getRememberedStudentNumber(schoolId: string) {
  if (!isSafeStorageKey(schoolId)) return ''
  // The student number is stored under the school's id.
  const remembered = storage.get(schoolId)
  if (!remembered || !isSameNumber(remembered.merchant_id, schoolId)) return ''
  return remembered.name
}

/** Stores a student number under the school's id, to prefill it the next time that the user looks up fees. */
export function rememberStudentNumber(schoolId: string, studentNumber: string) {
  if (isSafeStorageKey(schoolId)) storage.set(schoolId, { name: studentNumber, merchant_id: schoolId })
}

/** Deletes the student number that is stored under the school's id. */
export function forgetStudentNumber(schoolId: string) {
  if (isSafeStorageKey(schoolId)) storage.remove(schoolId)
}
