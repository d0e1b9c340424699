import { formatYuan } from '../../../src/common/money.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { claimOffers, getUnixTimeDaysFromNow, claimableOffers, getClaimStatus } from '../../data/claims.ts'
import { findOrCreatePerson, type Person } from '../../data/people.ts'

type Offer = (typeof claimableOffers)[number]

/** Converts an offer to the platform coupon that the API returns. All sample coupons expire in 30 days. */
const toFreeCouponRecord = (offer: Offer, user: Person | undefined) => ({
  id: offer.id,
  money: offer.money,
  descc: offer.title,
  end_time: getUnixTimeDaysFromNow(30),
  get_status: getClaimStatus(offer, user),
})

/**
 * Converts an offer to the service provider's coupon that the API returns. All sample coupons became valid 5 days ago.
 */
const toProviderCouponRecord = (offer: Offer, user: Person | undefined) => ({
  id: offer.id,
  money: formatYuan(offer.money),
  full_money: offer.full_money,
  service_name: offer.giverName,
  start_time: getUnixTimeDaysFromNow(-5),
  end_time: getUnixTimeDaysFromNow(30),
  is_get: getClaimStatus(offer, user),
})

/** API methods for claiming free coupons. `offers/gifts.ts` contains the methods for partners' coupons. */
export const claimArea: Area = {
  couponMore: {
    platformCouponList: (_fields, { me }) => {
      const platformOffers = claimableOffers.filter(({ giver }) => giver === 'platform')
      return ok(platformOffers.map((offer) => toFreeCouponRecord(offer, me)))
    },
    getCouponFromPlatform: requireLogin(({ id }, { me }) => claimOffers('platform', me, id)),
    serviceCouponList: (_fields, { me }) => {
      const providerOffers = claimableOffers.filter(({ giver }) => giver === 'company')
      return ok(providerOffers.map((offer) => toProviderCouponRecord(offer, me)))
    },
    getServiceCoupon: requireLogin(({ couponId }, { me }) => claimOffers('company', me, couponId)),
    taskInfoForTaskId: ({ task_id }, { me }) => {
      const taskOffers = claimableOffers.filter(({ taskId }) => taskId === Number(task_id))
      return ok(taskOffers.map((offer) => toFreeCouponRecord(offer, me)))
    },
    getTaskCoupon: ({ task_id, phone }, { me }) => {
      if (phone !== undefined && !/^1\d{10}$/.test(String(phone))) return refuse('请正确输入手机号')
      // Guests can claim task coupons with a phone number. If the number has no account yet, create one.
      const recipient = phone === undefined ? me : findOrCreatePerson(String(phone))
      return recipient ? claimOffers('task', recipient, undefined, task_id) : refuse('请先登录', 401)
    },
  },
}
