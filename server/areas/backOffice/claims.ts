import { toYuan } from '../../../src/common/money.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { claimOffers, getUnixTimeInDays, offers, getClaimStatus } from '../../data/claims.ts'
import { findOrCreatePerson, type Person } from '../../data/people.ts'

const listed = (me: Person | undefined, wanted: (one: (typeof offers)[number]) => boolean) =>
  offers.filter(wanted).map((one) => ({
    id: one.id,
    money: one.money,
    descc: one.title,
    end_time: getUnixTimeInDays(30),
    get_status: getClaimStatus(one, me),
  }))

/** Coupons that one only has to ask for. Those of partners stand with the gift cards. */
export const claimArea: Area = {
  couponMore: {
    platformCouponList: (_fields, { me }) => ok(listed(me, ({ giver }) => giver === 'platform')),
    getCouponFromPlatform: requireLogin(({ id }, { me }) => claimOffers('platform', me, id)),
    serviceCouponList: (_fields, { me }) =>
      ok(
        offers
          .filter(({ giver }) => giver === 'company')
          .map((one) => ({
            id: one.id,
            money: toYuan(one.money * 100),
            full_money: one.full_money,
            service_name: one.from,
            start_time: getUnixTimeInDays(-5),
            end_time: getUnixTimeInDays(30),
            is_get: getClaimStatus(one, me),
          })),
      ),
    getServiceCoupon: requireLogin(({ couponId }, { me }) => claimOffers('company', me, couponId)),
    taskInfoForTaskId: ({ task_id }, { me }) => ok(listed(me, ({ task }) => task === Number(task_id))),
    getTaskCoupon: ({ task_id, phone }, { me }) => {
      if (phone !== undefined && !/^1\d{10}$/.test(String(phone))) return refuse('请正确输入手机号')
      const taker = phone === undefined ? me : findOrCreatePerson(String(phone))
      return taker ? claimOffers('task', taker, undefined, task_id) : refuse('请先登录', 401)
    },
  },
}
