import { toYuan } from '../../../src/common/money.ts'
import { ok, refuse, signedIn, type Area } from '../../area.ts'
import { claim, inDays, offers, stateFor } from '../../town/claims.ts'
import { personOrNew, type Person } from '../../town/people.ts'

const listed = (me: Person | undefined, wanted: (one: (typeof offers)[number]) => boolean) =>
  offers.filter(wanted).map((one) => ({
    id: one.id,
    money: one.money,
    descc: one.title,
    end_time: inDays(30),
    get_status: stateFor(one, me),
  }))

/** Coupons that one only has to ask for. Those of partners stand with the gift cards. */
export const claimArea: Area = {
  couponMore: {
    platformCouponList: (_fields, { me }) => ok(listed(me, ({ giver }) => giver === 'platform')),
    getCouponFromPlatform: signedIn(({ id }, { me }) => claim('platform', me, id)),
    serviceCouponList: (_fields, { me }) =>
      ok(
        offers
          .filter(({ giver }) => giver === 'company')
          .map((one) => ({
            id: one.id,
            money: toYuan(one.money * 100),
            full_money: one.full_money,
            service_name: one.from,
            start_time: inDays(-5),
            end_time: inDays(30),
            is_get: stateFor(one, me),
          })),
      ),
    getServiceCoupon: signedIn(({ couponId }, { me }) => claim('company', me, couponId)),
    taskInfoForTaskId: ({ task_id }, { me }) => ok(listed(me, ({ task }) => task === Number(task_id))),
    getTaskCoupon: ({ task_id, phone }, { me }) => {
      if (phone !== undefined && !/^1\d{10}$/.test(String(phone))) return refuse('请正确输入手机号')
      const taker = phone === undefined ? me : personOrNew(String(phone))
      return taker ? claim('task', taker, undefined, task_id) : refuse('请先登录', 401)
    },
  },
}
