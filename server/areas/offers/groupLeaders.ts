import { formatTime } from '../../../src/common/time.ts'
import { ok, refuse, requireLogin, type Area, type Context, type Reply } from '../../area.ts'
import { groupCouponStatus, groupLeaderCoupons } from '../../data/coupons.ts'
import { groupLeaderTerms, findActiveTerm } from '../../data/memberships.ts'
import { people, findPersonById, findPersonByMobile, toPublicUserRecord, type Person } from '../../data/people.ts'
import { providers } from '../../data/providers.ts'
import { platformShopId } from '../../data/shops.ts'
import { getQrCodePath } from '../../pictures/paths.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/** Groups of customers who buy through a group leader. `members` contains their user ids. */
const groups = table('groups', () => [
  { leader_id: 102, service_name: '周德海', top_name: '跟着周师傅囤年货', members: [101, 103, 106, 107] },
])

/** Returns the group that a user leads, or undefined if the user isn't a group leader. */
function findGroupLedBy({ id, mobile, record }: Person) {
  const isGroupLeader = Boolean(findActiveTerm(groupLeaderTerms, id))
  if (!isGroupLeader) return undefined
  // New leaders have no stored group yet, so return an empty one with a default name and slogan.
  const emptyGroup = { service_name: record.user_nickname || mobile, top_name: '带着邻居一起省', members: [] }
  return groups.find((group) => group.leader_id === id) ?? emptyGroup
}

/** Links that group leaders share. Each customer can claim one coupon per link. Status 1: active, 2: expired. */
const couponLinks = table('groupLinks', () => [
  { id: 1, leader_id: 102, title: '年货群', money: 30, create_at: formatHoursAgo(60), status: 1 },
  { id: 2, leader_id: 102, title: '桑溪早市群', money: 20, create_at: formatHoursAgo(700), status: 2 },
  { id: 3, leader_id: 102, title: '槐树街老街坊', money: 50, create_at: formatHoursAgo(5), status: 1 },
])
const findCouponLink = (id: unknown) => couponLinks.find((link) => link.id === Number(id))

const replyWithListAndCount = <Row>(list: Row[]) => ok({ list, count: list.length })

/**
 * Wraps a request handler so that only group leaders can call it. Also passes the user ids of the group's members to
 * the handler.
 */
const requireGroupLeader = <Params, Result extends Reply>(
  handler: (fields: Params, context: Context & { me: Person; members: number[] }) => Result,
) =>
  requireLogin((fields: Params, context) => {
    const group = findGroupLedBy(context.me)
    return group ? handler(fields, { ...context, members: group.members }) : refuse('你还不是团长')
  })

/** Gives a customer a coupon from a group leader. Pass `linkId` if the customer claimed the coupon through a link. */
function giveGroupLeaderCoupon(userId: number, leaderId: number, amountInYuan: number, linkId?: number) {
  groupLeaderCoupons.unshift({
    id: nextId(),
    user_id: userId,
    merchant_id: platformShopId,
    coupon_money: amountInYuan,
    status: groupCouponStatus.unused,
    create_time: formatTime(nowInSeconds()),
    leader_id: leaderId,
    ...(linkId && { link_id: linkId }),
  })
}

/** Returns the coupon that a user has claimed through a link. Returns undefined if the user isn't logged in. */
function findClaimedCoupon(linkId: unknown, user?: Person) {
  if (!user) return undefined
  return groupLeaderCoupons.find((coupon) => coupon.link_id === Number(linkId) && coupon.user_id === user.id)
}

export const groupLeaderArea: Area = {
  cattel: {
    getShareImg: requireLogin((_fields, { me }) => {
      const group = findGroupLedBy(me)
      if (!group) return ok({})
      const { service_name, top_name } = group
      return ok({ code_url: getQrCodePath('https://qinghe.example/index/school/index/'), service_name, top_name })
    }),
    bangNiuShare: requireLogin(({ serviceId }, { me }) => {
      const currentProvider = providers.find(({ bound }) => bound.includes(me.id))
      if (currentProvider) {
        const { service_name, service_login_name } = currentProvider
        return { code: 0, msg: '您已绑定服务商', data: { service_name, service_login_name } }
      }
      const chosenProvider = providers.find(({ id }) => id === Number(serviceId))
      if (!chosenProvider) return refuse('没有找到服务商')
      chosenProvider.bound.push(me.id)
      return ok(null, '绑定成功')
    }),
  },
  user: {
    tuansharelist: requireGroupLeader(({ status }, { me }) =>
      replyWithListAndCount(couponLinks.filter((link) => link.leader_id === me.id && link.status === Number(status))),
    ),
    tuanshareadd: requireGroupLeader(({ title, money }, { me }) => {
      if (!String(title ?? '').trim()) return refuse('请输入标题')
      if (![20, 30, 40, 50].includes(Number(money))) return refuse('请选择金额')
      const link = {
        leader_id: me.id,
        title: String(title),
        money: Number(money),
        create_at: formatTime(nowInSeconds()),
      }
      couponLinks.unshift({ id: nextId(), status: 1, ...link })
      return ok(null, '创建成功')
    }),
    tuanshareedit: requireGroupLeader(({ id }, { me }) => {
      const link = findCouponLink(id)
      if (link?.leader_id !== me.id) return refuse('没有找到链接')
      link.status = 2
      for (const coupon of groupLeaderCoupons) {
        const isUnused = coupon.status === groupCouponStatus.unused
        if (coupon.link_id === link.id && isUnused) coupon.status = groupCouponStatus.expired
      }
      return ok(null, '已过期')
    }),
    tuansharedetail: ({ id }) => {
      const link = findCouponLink(id)
      return link ? ok(link) : refuse('没有找到链接')
    },
    tuansharedetailb: ({ id }, { me }) => {
      const couponInfo = findClaimedCoupon(id, me)
      return ok(couponInfo && { couponInfo })
    },
    tuansharelingqu: requireLogin(({ id }, { me }) => {
      const link = findCouponLink(id)
      if (link?.status !== 1) return refuse('链接已经过期')
      if (findClaimedCoupon(id, me)) return refuse('你已经领过了')
      giveGroupLeaderCoupon(me.id, link.leader_id, link.money, link.id)
      return ok(null, '领取成功')
    }),
    tuanshareuserlist: requireGroupLeader(({ id, status }) => {
      const claimedCoupons = groupLeaderCoupons.filter((coupon) => coupon.link_id === Number(id))
      // The app sends 1 to request used coupons, and 0 to request all others, including expired ones.
      const requestedCoupons = claimedCoupons.filter((coupon) => {
        const isUsed = coupon.status === groupCouponStatus.used
        return Number(isUsed) === Number(status)
      })
      return replyWithListAndCount(
        requestedCoupons.map(({ user_id, create_time }) => ({ mobile: findPersonById(user_id)?.mobile, create_time })),
      )
    }),
    tuanUser: requireGroupLeader((_fields, { members }) =>
      replyWithListAndCount(people.filter(({ id }) => members.includes(id)).map(toPublicUserRecord)),
    ),
    tuanCouponList: requireGroupLeader((_fields, { me }) =>
      replyWithListAndCount(
        groupLeaderCoupons
          .filter((coupon) => coupon.leader_id === me.id)
          .map(({ user_id, ...coupon }) => ({ ...coupon, mobile: findPersonById(user_id)?.mobile })),
      ),
    ),
    tuanFaquana: requireGroupLeader(({ mobile }, { me, members }) => {
      const member = findPersonByMobile(mobile)
      if (!member || !members.includes(member.id)) return refuse('他不在你的下级里')
      giveGroupLeaderCoupon(member.id, me.id, 20)
      return ok(null, '发券成功')
    }),
  },
}
