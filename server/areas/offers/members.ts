import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { sendChatMessage } from '../../chat.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { getQrCodePath } from '../../pictures/paths.ts'
import { notify } from '../../data/notices.ts'
import { draws, findShopMembership, findMembershipScheme, shopMembers } from '../../data/shopMembers.ts'
import { findShopById, type Shop } from '../../data/shops.ts'
import { coupons, couponsOnSale, giveCoupon } from '../../data/valueBuy.ts'

type Member = (typeof shopMembers)[number]
type Draw = (typeof draws)[number]

function designOf(shop: Shop) {
  const { merchant_name, merchant_img, merchant_good_discount } = shop
  return { merchant_name, merchant_img, merchant_good_discount, card_color: findMembershipScheme(shop.id).card_color }
}

function cardOf({ id, merchant_id, points }: Member) {
  const shop = findShopById(merchant_id)!
  return {
    ...designOf(shop),
    card_id: id,
    card_number: `${merchant_id}${String(id).padStart(6, '0')}`,
    merchant_message_id: merchant_id,
    merchant_address: shop.merchant_address,
    merchant_phone: shop.merchant_phone,
    member_points: points,
    status: findMembershipScheme(merchant_id).lottery?.open ? 1 : 2,
  }
}

const prizeOf = ({ id, time, prize, status }: Draw) => ({ id, create_time: formatTime(time), prize, status })
const wins = (rows: Draw[]) => rows.filter(({ ids }) => ids !== 1).toSorted((a, b) => b.time - a.time)

const day = (seconds: number) => formatTime(seconds, 'YYYY-MM-DD')
const nextWeek = () => Array.from({ length: 8 }, (_, days) => formatTime(nowInSeconds() + days * 86_400, 'MM-DD'))

function birthdaysOf(members: Member[]) {
  const days = nextWeek()
  return members
    .filter(({ birthday }) => days.includes(birthday.slice(5)))
    .map(({ id, member_name, birthday }) => ({
      member_id: id,
      member_name,
      member_birthdayend: birthday.slice(5).replace(/^0?(\d+)-0?(\d+)$/, '$1月$2日'),
    }))
}

/** Members read the message in their chat with the shop's owner; a coupon that comes with it lies in the wallet at once. */
function sendTo(members: Member[], { title, content, is_shop, shopTicketId }: Fields, shop: Shop) {
  const gift = couponsOnSale.find(({ id, merchant_id }) => id === Number(shopTicketId) && merchant_id === shop.id)
  if (!members.length) return refuse('没有找到这位会员')
  if (!String(content ?? '').trim()) return refuse('请输入内容')
  if (Number(is_shop) && !gift) return refuse('请选择优惠券')
  if (Number(is_shop) && gift) {
    const coupon = { ...gift, red_packet_type: gift.red_packet_type || 1 }
    for (const { user_id } of members) {
      if (!user_id) continue
      const order = giveCoupon(user_id, coupon)
      const { id } = coupons.find(({ order_id }) => order_id === order)!
      notify(user_id, '店里送了你一张券', `/pages/userModule/discountCoupon/mycoupondetail?id=${id}`)
    }
  }
  const words = [title, content].filter(Boolean).join('\n')
  for (const { user_id } of members)
    if (user_id && user_id !== shop.user_id) sendChatMessage(shop.user_id, user_id, words)
  return ok(null, '发送成功')
}

const membersOf = (shop: Shop) => shopMembers.filter(({ merchant_id }) => merchant_id === shop.id)
const memberOf = (shop: Shop, id: unknown) => membersOf(shop).filter((member) => member.id === Number(id))

/** Picture of a code on the API server: whoever scans it can join, and counts for the one who showed it. */
export function memberCode(merchant_message_id: number, staff_user_id: number) {
  const query = `merchant_message_id=${merchant_message_id}&staff_user_id=${staff_user_id}`
  return `/img${getQrCodePath(`/pages/merchant/members/registered?${query}`)}`
}

/** A merchant's members: their cards, points and prizes, and what the merchant does for them. */
export const merchantMemberArea: Area = {
  merchant_member: {
    checkMember: requireLogin(({ merchant_message_id }, { me }) => {
      if (findShopMembership(me.id, merchant_message_id)) return ok(1)
      return ok(Number(findShopById(merchant_message_id)?.member_status) === 1 ? 2 : 3)
    }),
    makeMerchantCode: requireMerchant((_fields, shop) => ok(memberCode(shop.id, 0))),
    getPhone: requireLogin((_fields, { me }) => ok({ mobile: me.mobile })),
    getMerchantCard({ merchantId }) {
      const shop = findShopById(merchantId)
      return shop ? ok(designOf(shop)) : refuse('没有找到这家店')
    },
    applyMember: requireLogin(({ merchantId, memberName, memberBirthday }, { me }) => {
      const shop = findShopById(merchantId)
      if (Number(shop?.member_status) !== 1) return refuse('商家未开启会员权限')
      if (findShopMembership(me.id, merchantId)) return refuse('已经是该商家会员了')
      if (!memberName || !/^\d{4}-\d\d-\d\d$/.test(memberBirthday)) return refuse('请填写姓名和生日')
      shopMembers.push({
        id: nextId(shopMembers),
        merchant_id: Number(merchantId),
        user_id: me.id,
        member_name: String(memberName),
        member_remarks: '',
        image: me.record.image ?? '',
        birthday: memberBirthday,
        // To begin with.
        points: 20,
        monthCents: 0,
        cents: 0,
        form: '扫码付款时加入',
      })
      return ok(null, '注册成功')
    }),
    getMyCardList: requireLogin(({ page }, { me }) =>
      ok(paginate(shopMembers.filter(({ user_id }) => user_id === me.id).map(cardOf), page)),
    ),
    getMyCard: requireLogin(({ card_id }, { me }) => {
      const member = shopMembers.find(({ id, user_id }) => id === Number(card_id) && user_id === me.id)
      return member ? ok(cardOf(member)) : refuse('没有找到这张会员卡')
    }),
    getLotteryInfo: requireLogin(({ merchant_message_id }, { me }) => {
      const { lottery } = findMembershipScheme(merchant_message_id)
      return ok({
        integral: findShopMembership(me.id, merchant_message_id)?.points ?? 0,
        lottery: lottery?.open
          ? { integral: lottery.integral, number: lottery.number, prizes: JSON.stringify(lottery.prizes) }
          : null,
      })
    }),
    LotteryDraw: requireLogin(({ merchant_message_id }, { me }) => {
      const { lottery, merchant_id } = findMembershipScheme(merchant_message_id)
      const member = findShopMembership(me.id, merchant_message_id)
      if (!lottery?.open) return refuse('商家暂未开启抽奖')
      if (!member) return refuse('您还不是会员')
      if (member.points < lottery.integral) return refuse('积分不足')
      const today = draws.filter(({ member_id, time }) => member_id === member.id && day(time) === day(nowInSeconds()))
      if (today.length >= lottery.number) return refuse('今天的次数用完了')
      member.points -= lottery.integral
      // They take turns, so that whoever tries it sees them all.
      const cell = lottery.prizes[draws.length % lottery.prizes.length]!
      draws.push({ id: nextId(draws), merchant_id, member_id: member.id, time: nowInSeconds(), ...cell, status: 2 })
      return ok({ ids: cell.ids })
    }),
    getMyPrize: requireLogin(({ page, merchant_message_id }, { me }) => {
      const member = findShopMembership(me.id, merchant_message_id)
      return ok(paginate(wins(draws.filter(({ member_id }) => member_id === member?.id)).map(prizeOf), page))
    }),

    getMemberList: requireMerchant(({ page }, shop) => {
      const members = membersOf(shop)
      return ok({
        member_num: members.length,
        merchant_message_id: shop.id,
        member: paginate(members, page).map(({ id, member_name, member_remarks, image, cents }) => ({
          member_id: id,
          member_name,
          member_remarks,
          image,
          money: toYuan(cents),
        })),
        birthday: birthdaysOf(members),
      })
    }),
    getMemberDetail: requireMerchant(({ member_id }, shop) => {
      const [member] = memberOf(shop, member_id)
      if (!member) return refuse('没有找到这位会员')
      const { image, member_name, member_remarks, form, monthCents, cents } = member
      return ok({
        image,
        member_name,
        member_remarks,
        form,
        moneyMonth: toYuan(monthCents),
        moneyAll: toYuan(cents),
      })
    }),
    upMemberName: requireMerchant(({ member_id, member_remarks }, shop) => {
      const [member] = memberOf(shop, member_id)
      if (!member) return refuse('没有找到这位会员')
      member.member_remarks = String(member_remarks ?? '')
      return ok()
    }),
    memberGoodsList: requireMerchant((_fields, shop) =>
      ok(
        couponsOnSale
          .filter(({ merchant_id }) => merchant_id === shop.id)
          .map(({ id, coupon_title }) => ({ id, coupon_title })),
      ),
    ),
    sendMemberBirthday: requireMerchant((fields, shop) => sendTo(memberOf(shop, fields.member_id), fields, shop)),
    sendMemberMsg: requireMerchant((fields, shop) => sendTo(membersOf(shop), fields, shop)),
    sendMemberOne: requireMerchant((fields, shop) => sendTo(memberOf(shop, fields.member_id), fields, shop)),

    lotteryList: requireMerchant(({ page }, shop) =>
      ok({
        status: findMembershipScheme(shop.id).lottery?.open ? 1 : 2,
        list: paginate(wins(draws.filter(({ merchant_id }) => merchant_id === shop.id)), page, 15).map((draw) => {
          const winner = shopMembers.find(({ id }) => id === draw.member_id)
          return { ...prizeOf(draw), image: winner?.image, member_name: winner?.member_name }
        }),
      }),
    ),
    changeStatus: requireMerchant((_fields, shop) => {
      const { lottery } = findMembershipScheme(shop.id)
      if (!lottery) return refuse('请先设置奖品')
      lottery.open = !lottery.open
      return ok(lottery.open ? 1 : 2, lottery.open ? '抽奖已开启' : '抽奖已关闭')
    }),
    doLotteryStatus: requireMerchant(({ id }, shop) => {
      const draw = draws.find((one) => one.id === Number(id) && one.merchant_id === shop.id)
      if (draw?.status !== 2) return refuse('这个奖品已经核销')
      draw.status = 1
      return ok()
    }),
  },
}
