import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds, table } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { getAvatarPath, getPicturePath } from '../../pictures/paths.ts'
import { leaders, extendMembership, memberships, findMembershipTerm } from '../../data/memberships.ts'
import { addOrder } from '../../data/orders.ts'

const day = 86_400

/** A term that can be bought, by its length; what it costs depends on the page that offers it. */
function sellTerm(order_type: OrderKind, prices: Record<number, number[]>, terms: typeof memberships) {
  const seconds = ({ vip_time }: Fields) => Number(vip_time)
  registerOrderKind(order_type, {
    price(fields) {
      const yuan = Number(fields.total_money)
      return prices[seconds(fields) / day]?.includes(yuan) ? toCents(yuan) : '套餐价格不对，请刷新'
    },
    paid(fields, me, cents) {
      extendMembership(terms, me.id, seconds(fields))
      return addOrder(me.id, { order_type, cents, status: OrderState.done })
    },
  })
}
sellTerm(OrderKind.membership, { 365: [128, 688], 180: [88, 488], 90: [68, 288] }, memberships)
sellTerm(OrderKind.groupLeader, { 30: [25] }, leaders)

/** Who shares a task brings people in, and is paid for it. */
const tasks = table('shareTasks', () => [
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

const earnings: [name: string, drawing: string, price: number][] = [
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

export const membership: Area = {
  third_goods: {
    handleGetMemberStatus: requireLogin((_fields, { me }) => {
      const term = findMembershipTerm(memberships, me.id)
      // Who was one keeps his record, without a level.
      const last = term ?? memberships.findLast(({ user_id }) => user_id === me.id)
      return ok(last ? { lv: term ? 1 : 0, end_time: last.end_time } : ('' as const))
    }),
    handleGetTeamMaster: requireLogin((_fields, { me }) => ok(findMembershipTerm(leaders, me.id) ?? ('' as const))),
    handleGetTeamRank: () =>
      ok(
        earnings.map(([user_nickname, drawing, price], index) => ({
          id: index + 1,
          price: toYuan(toCents(price)),
          // Whoever has closed his account keeps his place.
          ...(user_nickname && { user: { user_nickname, image: getAvatarPath(drawing, 'sand') } }),
        })),
      ),
  },
  user: {
    getHead: requireLogin(({ end_time }, { me }) => {
      if (findMembershipTerm(leaders, me.id)) return refuse('您已经是团长了')
      if (!(Number(end_time) > nowInSeconds())) return refuse('到期时间不对')
      extendMembership(leaders, me.id, Number(end_time) - nowInSeconds())
      return ok(null, '注册成功')
    }),
  },
  couponMore: {
    taskList: requireLogin(() => ok({ list: tasks, nowNum: 2 })),
    shareMakeData: requireLogin(({ task_id }) => {
      const task = tasks.find(({ id }) => id === Number(task_id))
      if (!task) return refuse('任务已结束')
      task.shared += 1
      return ok()
    }),
  },
}
