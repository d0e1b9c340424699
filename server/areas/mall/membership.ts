import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { grantMembershipOrLeaderTerm, findActiveTerm, groupLeaderTerms, memberships } from '../../data/memberships.ts'
import { addOrder } from '../../data/orders.ts'
import { registerOrderKind } from '../../pay.ts'
import { getAvatarPath, getPicturePath } from '../../pictures/paths.ts'
import { nowInSeconds, table } from '../../tables.ts'

const secondsPerDay = 86_400

/**
 * Registers the kind of order with which users buy a platform membership, or become group leaders for a limited time.
 * `pricesByDays` lists the allowed prices in yuan for each duration, because the app's pages offer the same duration at
 * different prices.
 */
function registerMembershipOrLeaderOrders(
  orderKind: OrderKind,
  pricesByDays: Record<number, number[]>,
  terms: typeof memberships,
) {
  const getDurationInSeconds = ({ vip_time }: Fields) => Number(vip_time)
  registerOrderKind(orderKind, {
    getPriceOrError(fields) {
      const priceInYuan = Number(fields.total_money)
      const days = getDurationInSeconds(fields) / secondsPerDay
      const allowedPrices = pricesByDays[days]
      return allowedPrices?.includes(priceInYuan) ? toCents(priceInYuan) : '套餐价格不对，请刷新'
    },
    onPaid(fields, me, cents) {
      grantMembershipOrLeaderTerm(terms, me.id, getDurationInSeconds(fields))
      return addOrder(me.id, { order_type: orderKind, cents, status: OrderState.done })
    },
  })
}
registerMembershipOrLeaderOrders(OrderKind.membership, { 365: [128, 688], 180: [88, 488], 90: [68, 288] }, memberships)
registerMembershipOrLeaderOrders(OrderKind.groupLeader, { 30: [25] }, groupLeaderTerms)

/** Sample tasks that reward users for inviting other people through a shared link. */
const shareTasks = table('shareTasks', () => [
  {
    id: 12,
    desccb: '请邻居来买新米',
    desccc: '邀请满 3 人，奖励到余额',
    money: 20,
    thumb: getPicturePath('cooked-rice', 'red'),
    member_num: 3,
    descc: '好友领券后下一单就算数',
    shared: 0,
  },
  {
    id: 13,
    desccb: '叫上牌友囤日用',
    desccc: '邀请满 5 人，奖励到余额',
    money: 38,
    thumb: getPicturePath('shopping-bags', 'pink'),
    member_num: 5,
    descc: '每人每月算一次',
    shared: 0,
  },
  {
    id: 14,
    desccb: '第一次分享',
    desccc: '已经到账',
    money: 5,
    thumb: getPicturePath('party-popper', 'amber'),
    member_num: 0,
    descc: '谢谢你带来第一位朋友',
    shared: 1,
  },
])

/** Sample ranking of group leaders by earnings in the last 30 days. The entry without a name is a deleted account. */
const topGroupLeaders: [name: string, drawing: string, earnedYuan: number][] = [
  ['周德海', 'old-man-light', 1862.5],
  ['槐树街老李', 'man-light', 1430],
  ['何老师', 'woman-teacher-light', 1208.4],
  ['春芽水果', 'woman-farmer-light', 966],
  ['桑溪早点', 'woman-cook-light', 873.2],
  ['许木匠', 'man-mechanic-light', 640],
  ['吴春生', 'man-farmer-light', 518.8],
  ['', '', 402],
  ['赵大勇', 'man-light', 377.5],
  ['小满理发', 'woman-artist-light', 260],
  ['石桥小卖部', 'old-woman-light', 198],
  ['南坡蜂场', 'old-man-light', 75.6],
]

export const mallMembershipArea: Area = {
  third_goods: {
    handleGetMemberStatus: requireLogin((_fields, { me }) => {
      const activeTerm = findActiveTerm(memberships, me.id)
      if (activeTerm) return ok({ lv: 1, end_time: activeTerm.end_time })
      // Level 0 tells the app that the membership has expired.
      const expiredTerm = memberships.findLast(({ user_id }) => user_id === me.id)
      return ok(expiredTerm ? { lv: 0, end_time: expiredTerm.end_time } : ('' as const))
    }),
    handleGetTeamMaster: requireLogin((_fields, { me }) =>
      ok(findActiveTerm(groupLeaderTerms, me.id) ?? ('' as const)),
    ),
    handleGetTeamRank: () =>
      ok(
        topGroupLeaders.map(([name, drawing, earnedYuan], index) => ({
          id: index + 1,
          price: toYuan(toCents(earnedYuan)),
          ...(name && { user: { user_nickname: name, image: getAvatarPath(drawing, 'sand') } }),
        })),
      ),
  },
  user: {
    // Despite its name, this method registers the user as a group leader. The fee is deducted from later commissions.
    getHead: requireLogin(({ end_time }, { me }) => {
      if (findActiveTerm(groupLeaderTerms, me.id)) return refuse('您已经是团长了')
      const durationInSeconds = Number(end_time) - nowInSeconds()
      if (!(durationInSeconds > 0)) return refuse('到期时间不对')
      grantMembershipOrLeaderTerm(groupLeaderTerms, me.id, durationInSeconds)
      return ok(null, '注册成功')
    }),
  },
  couponMore: {
    taskList: requireLogin(() => ok({ list: shareTasks, nowNum: 2 })),
    shareMakeData: requireLogin(({ task_id }) => {
      const task = shareTasks.find(({ id }) => id === Number(task_id))
      if (!task) return refuse('任务已结束')
      task.shared += 1
      return ok()
    }),
  },
}
