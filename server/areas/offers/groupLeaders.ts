import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area, type Context, type Reply } from '../../area.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { getQrCodePath } from '../../pictures/paths.ts'
import { groupCoupons } from '../../data/coupons.ts'
import { leaders as terms, findMembershipTerm } from '../../data/memberships.ts'
import { people, findPersonById, findPersonByMobile, toPublicRecord, type Person } from '../../data/people.ts'
import { providers } from '../../data/providers.ts'
import { platformShopId } from '../../data/shops.ts'

/** Leaders of buying groups, with those whom they look after. */
const groups = table('groups', () => [
  { leader_id: 102, service_name: '周德海', top_name: '跟着周师傅囤年货', members: [101, 103, 106, 107] },
])

/** The group of somebody whose term runs. Who has just begun looks after nobody yet. */
function groupOf({ id, mobile, record }: Person) {
  if (!findMembershipTerm(terms, id)) return undefined
  const begun = { service_name: record.user_nickname || mobile, top_name: '带着邻居一起省', members: [] }
  return groups.find((one) => one.leader_id === id) ?? begun
}

/** Links from which everybody can claim one coupon; status 2 when that is over. */
const groupLinks = table('groupLinks', () => [
  { id: 1, leader_id: 102, title: '年货群', money: 30, create_at: formatHoursAgo(60), status: 1 },
  { id: 2, leader_id: 102, title: '桑溪早市群', money: 20, create_at: formatHoursAgo(700), status: 2 },
  { id: 3, leader_id: 102, title: '槐树街老街坊', money: 50, create_at: formatHoursAgo(5), status: 1 },
])
const linkOf = (id: unknown) => groupLinks.find((one) => one.id === Number(id))

const counted = <Row>(list: Row[]) => ok({ list, count: list.length })

const leaders = <Asked, Result extends Reply>(
  answer: (fields: Asked, context: Context & { me: Person; members: number[] }) => Result,
) =>
  requireLogin((fields: Asked, context) => {
    const group = groupOf(context.me)
    return group ? answer(fields, { ...context, members: group.members }) : refuse('你还不是团长')
  })

const give = (user_id: number, leader_id: number, coupon_money: number, link_id?: number) =>
  void groupCoupons.unshift({
    id: nextId(groupCoupons),
    user_id,
    merchant_id: platformShopId,
    coupon_money,
    status: 0,
    create_time: formatTime(nowInSeconds()),
    leader_id,
    ...(link_id && { link_id }),
  })
const claimOf = (link: unknown, me?: Person) =>
  groupCoupons.find((one) => me && one.link_id === Number(link) && one.user_id === me.id)

export const groupLeaders: Area = {
  cattel: {
    getShareImg: requireLogin((_fields, { me }) => {
      const group = groupOf(me)
      if (!group) return ok({})
      const { service_name, top_name } = group
      return ok({ code_url: getQrCodePath('https://qinghe.example/index/school/index/'), service_name, top_name })
    }),
    bangNiuShare: requireLogin(({ serviceId }, { me }) => {
      const own = providers.find(({ bound }) => bound.includes(me.id))
      const { service_name, service_login_name } = own ?? {}
      if (own) return { code: 0, msg: '您已绑定服务商', data: { service_name, service_login_name } }
      const chosen = providers.find(({ id }) => id === Number(serviceId))
      if (!chosen) return refuse('没有找到服务商')
      chosen.bound.push(me.id)
      return ok(null, '绑定成功')
    }),
  },
  user: {
    tuansharelist: leaders(({ status }, { me }) =>
      counted(groupLinks.filter((one) => one.leader_id === me.id && one.status === Number(status))),
    ),
    tuanshareadd: leaders(({ title, money }, { me }) => {
      if (!String(title ?? '').trim()) return refuse('请输入标题')
      if (![20, 30, 40, 50].includes(Number(money))) return refuse('请选择金额')
      const link = {
        leader_id: me.id,
        title: String(title),
        money: Number(money),
        create_at: formatTime(nowInSeconds()),
      }
      groupLinks.unshift({ id: nextId(groupLinks), status: 1, ...link })
      return ok(null, '创建成功')
    }),
    tuanshareedit: leaders(({ id }, { me }) => {
      const link = linkOf(id)
      if (link?.leader_id !== me.id) return refuse('没有找到链接')
      link.status = 2
      for (const one of groupCoupons) if (one.link_id === link.id && !one.status) one.status = 2
      return ok(null, '已过期')
    }),
    tuansharedetail: ({ id }) => {
      const link = linkOf(id)
      return link ? ok(link) : refuse('没有找到链接')
    },
    tuansharedetailb: ({ id }, { me }) => {
      const couponInfo = claimOf(id, me)
      return ok(couponInfo && { couponInfo })
    },
    tuansharelingqu: requireLogin(({ id }, { me }) => {
      const link = linkOf(id)
      if (link?.status !== 1) return refuse('链接已经过期')
      if (claimOf(id, me)) return refuse('你已经领过了')
      give(me.id, link.leader_id, link.money, link.id)
      return ok(null, '领取成功')
    }),
    tuanshareuserlist: leaders(({ id, status }) =>
      counted(
        groupCoupons
          .filter((one) => one.link_id === Number(id) && (one.status === 1 ? 1 : 0) === Number(status))
          .map(({ user_id, create_time }) => ({ mobile: findPersonById(user_id)?.mobile, create_time })),
      ),
    ),
    tuanUser: leaders((_fields, { members }) =>
      counted(people.filter(({ id }) => members.includes(id)).map(toPublicRecord)),
    ),
    tuanCouponList: leaders((_fields, { me }) =>
      counted(
        groupCoupons
          .filter((one) => one.leader_id === me.id)
          .map(({ user_id, ...coupon }) => ({ ...coupon, mobile: findPersonById(user_id)?.mobile })),
      ),
    ),
    tuanFaquana: leaders(({ mobile }, { me, members }) => {
      const member = findPersonByMobile(mobile)
      if (!member || !members.includes(member.id)) return refuse('他不在你的下级里')
      give(member.id, me.id, 20)
      return ok(null, '发券成功')
    }),
  },
}
