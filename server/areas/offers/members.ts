/*
 * Implements shop memberships on top of the shared `shopMembers`, `lotteryDraws` and coupon
 * tables. Customers register, view their cards and spend points on lottery draws, while merchants
 * read the member list, send messages or coupons and mark prizes as collected. A draw takes points
 * from the member row and adds a row to `lotteryDraws`, which the prize lists of both sides then
 * read. Merchant methods receive their shop from `requireMerchant` and look up members and draws
 * within that shop, so an id from another shop is not found. Handlers finish their checks before
 * they change a table, so a refusal leaves the data as it was.
 */
import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { sendChatMessage } from '../../chat.ts'
import { notifyUser } from '../../data/notices.ts'
import {
  lotteryDraws,
  findShopMembership,
  getMembershipScheme,
  PrizeStatus,
  shopMembers,
} from '../../data/shopMembers.ts'
import { findShopById, type Shop } from '../../data/shops.ts'
import { userCoupons, couponsOnSale, giveCouponToUser } from '../../data/valueBuy.ts'
import { getQrCodePath } from '../../pictures/paths.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/**
 * The row types come from the tables themselves, so they follow a change to a table's columns.
 */
type Member = (typeof shopMembers)[number]
type Draw = (typeof lotteryDraws)[number]
type CouponOnSale = (typeof couponsOnSale)[number]

/** Id of the only cell on the lottery wheel that wins nothing. */
const noPrizeCellId = 1
/**
 * The lottery test relies on this amount paying for two draws but not for a third.
 */
const pointsForNewMembers = 20

/**
 * Holds just the shop's side of a card, so `getMerchantCard` can show it to someone who is not a
 * member yet.
 */
function getMembershipCardDesign(shop: Shop) {
  const { merchant_name, merchant_img, merchant_good_discount } = shop
  return { merchant_name, merchant_img, merchant_good_discount, card_color: getMembershipScheme(shop.id).card_color }
}

/** Returns 1 if members can draw prizes in the shop's lottery, or 2 if the shop has no open lottery. */
const getLotteryStatus = (shopId: number) => (getMembershipScheme(shopId).lottery?.open ? 1 : 2)

/** Converts a stored shop member to the membership card that the API returns. */
function toMembershipCard({ id, merchant_id, points }: Member) {
  // Assumes that the shop of each stored membership exists. The card number below joins the shop
  // id and the member id padded to six digits: member 1 of shop 11 gets `11000001`.
  const shop = findShopById(merchant_id)!
  return {
    ...getMembershipCardDesign(shop),
    card_id: id,
    card_number: `${merchant_id}${String(id).padStart(6, '0')}`,
    merchant_message_id: merchant_id,
    merchant_address: shop.merchant_address,
    merchant_phone: shop.merchant_phone,
    member_points: points,
    status: getLotteryStatus(merchant_id),
  }
}

/** Converts a winning draw to the prize that the API returns. */
const toPrizeRecord = ({ id, time, prize, status }: Draw) => ({ id, create_time: formatTime(time), prize, status })

/** Returns the draws that won a prize, newest first. */
const getWinningDraws = (allDraws: Draw[]) =>
  allDraws.filter(({ ids }) => ids !== noPrizeCellId).toSorted((a, b) => b.time - a.time)

/**
 * Compares calendar days, not a span of 24 hours: 23:59 and 00:01 the next morning are different
 * days, so the daily draw limit starts afresh at midnight.
 */
const isSameDay = (time: number, otherTime: number) =>
  formatTime(time, 'YYYY-MM-DD') === formatTime(otherTime, 'YYYY-MM-DD')

/** Returns the name and birthday of each member whose birthday is today or in the next seven days. */
function getMembersWithUpcomingBirthday(members: Member[]) {
  const secondsPerDay = 86_400
  // Formats real dates instead of comparing month and day numbers, so the window also works across
  // the end of a month or year. From 28 December it runs to `01-04`.
  const upcomingDates = [0, 1, 2, 3, 4, 5, 6, 7].map((daysFromNow) =>
    formatTime(nowInSeconds() + daysFromNow * secondsPerDay, 'MM-DD'),
  )
  // Birthdays are stored as `YYYY-MM-DD`, so the end of the string is the month and day:
  // `1988-02-03` matches `02-03` in any year.
  const hasUpcomingBirthday = ({ birthday }: Member) => upcomingDates.some((date) => birthday.endsWith(date))
  return members.filter(hasUpcomingBirthday).map(({ id, member_name, birthday }) => {
    // `Number` drops the leading zeros, so `1988-02-03` is shown as `2月3日`.
    const [, month, day] = birthday.split('-').map(Number)
    return { member_id: id, member_name, member_birthdayend: `${month}月${day}日` }
  })
}

/**
 * Sends a merchant's message to members of the shop, as a chat message from the shop's owner. If the merchant has added
 * a coupon, each member also gets the coupon.
 */
function sendMessageToMembers(members: Member[], fields: Fields, shop: Shop) {
  // The fields come straight from the request, so any of them can be missing. The three refusals
  // below come before the first coupon or message goes out, so a refused request reaches nobody.
  const { title, content, shopTicketId } = fields
  // Despite its name, `is_shop` is 1 if the merchant has added a coupon.
  const wantsCoupon = Boolean(Number(fields.is_shop))
  // The coupon must belong to this shop. The id of another shop's coupon leaves `coupon`
  // undefined, and the request is refused below.
  const coupon = wantsCoupon
    ? couponsOnSale.find(({ id, merchant_id }) => id === Number(shopTicketId) && merchant_id === shop.id)
    : undefined
  if (!members.length) return refuse('没有找到这位会员')
  if (!String(content ?? '').trim()) return refuse('请输入内容')
  if (wantsCoupon && !coupon) return refuse('请选择优惠券')

  // Skip members who no longer have an account. Their `user_id` is 0.
  const userIds = members.map(({ user_id }) => user_id).filter(Boolean)
  // Coupons go out in a loop of their own because an owner who is also a member gets the coupon
  // but no chat message.
  if (coupon) {
    for (const userId of userIds) giveCouponToMember(userId, coupon)
  }
  // Without a title, the message is the content alone, with no empty first line.
  const message = [title, content].filter(Boolean).join('\n')
  for (const userId of userIds) {
    // An owner can be a member of their own shop, and must not get a chat message from themselves.
    if (userId !== shop.user_id) sendChatMessage(shop.user_id, userId, message)
  }
  return ok(null, '发送成功')
}

function sendMessageToOneMember(fields: Fields, shop: Shop) {
  // The lookup stays within the merchant's shop, so a merchant cannot write to another shop's
  // member by guessing an id.
  const member = findMemberOfShop(shop, fields.member_id)
  // If there are no recipients, `sendMessageToMembers` returns an error.
  const recipients = member ? [member] : []
  return sendMessageToMembers(recipients, fields, shop)
}

function giveCouponToMember(userId: number, coupon: CouponOnSale) {
  // The user's wallet hides coupons without a type, so turn such a coupon into a discount coupon.
  const discountCouponType = 1
  // Changes a copy, so the coupon on sale keeps its own type.
  const couponWithType = { ...coupon, red_packet_type: coupon.red_packet_type || discountCouponType }
  const orderId = giveCouponToUser(userId, couponWithType)
  // `giveCouponToUser` returns an order id, but the link in the notice needs the id of the wallet
  // row, so find the row through its order.
  const userCoupon = userCoupons.find(({ order_id }) => order_id === orderId)!
  notifyUser(userId, '店里送了你一张券', `/pages/userModule/discountCoupon/mycoupondetail?id=${userCoupon.id}`)
}

/**
 * Returns the stored rows themselves, not copies. `upMemberName` depends on this when it writes to
 * the member it has found.
 */
const getMembersOfShop = (shop: Shop) => shopMembers.filter(({ merchant_id }) => merchant_id === shop.id)

const findMemberOfShop = (shop: Shop, memberId: unknown) =>
  getMembersOfShop(shop).find((member) => member.id === Number(memberId))

/**
 * Returns the path of the QR code picture that customers scan to become members of a shop. `staff_user_id` is the
 * employee who shows the code, or 0 if the merchant shows it.
 */
export function getMembershipQrCodePath(merchant_message_id: number, staff_user_id: number) {
  // The scanned page gets both ids from this query. For shop 11 and no employee it is
  // `merchant_message_id=11&staff_user_id=0`.
  const query = `merchant_message_id=${merchant_message_id}&staff_user_id=${staff_user_id}`
  return `/img${getQrCodePath(`/pages/merchant/members/registered?${query}`)}`
}

/** API methods for shop memberships: cards, points and lotteries. Both members and merchants use them. */
export const merchantMemberArea: Area = {
  merchant_member: {
    checkMember: requireLogin(({ merchant_message_id }, { me }) => {
      const [alreadyMember, canRegister, noMembership] = [1, 2, 3]
      // Membership is checked before the shop's setting, so existing members still count as
      // members after a shop stops offering membership.
      if (findShopMembership(me.id, merchant_message_id)) return ok(alreadyMember)
      // `Number` accepts the status as text or as a number. An unknown shop gives `NaN`, which
      // ends in `noMembership`.
      const shopOffersMembership = Number(findShopById(merchant_message_id)?.member_status) === 1
      return ok(shopOffersMembership ? canRegister : noMembership)
    }),
    makeMerchantCode: requireMerchant((_fields, shop) => ok(getMembershipQrCodePath(shop.id, 0))),
    getPhone: requireLogin((_fields, { me }) => ok({ mobile: me.mobile })),
    // Needs no login, unlike the other methods that customers use here.
    getMerchantCard({ merchantId }) {
      const shop = findShopById(merchantId)
      return shop ? ok(getMembershipCardDesign(shop)) : refuse('没有找到这家店')
    },
    applyMember: requireLogin(({ merchantId, memberName, memberBirthday }, { me }) => {
      const shop = findShopById(merchantId)
      // Also refuses an unknown shop, because `Number(undefined)` is `NaN`.
      if (Number(shop?.member_status) !== 1) return refuse('商家未开启会员权限')
      // Keeps one membership for each user and shop. Without this check, a second registration
      // would bring another 20 points.
      if (findShopMembership(me.id, merchantId)) return refuse('已经是该商家会员了')
      // `getMembersWithUpcomingBirthday` cuts the birthday apart by position and hyphens, so no
      // other format may be stored. The pattern checks the shape, not whether the date exists.
      if (!memberName || !/^\d{4}-\d\d-\d\d$/.test(memberBirthday)) return refuse('请填写姓名和生日')
      // `merchant_id` is stored as a number because the lookups by shop compare it with `===`.
      shopMembers.push({
        id: nextId(),
        merchant_id: Number(merchantId),
        user_id: me.id,
        member_name: String(memberName),
        member_remarks: '',
        image: me.record.image ?? '',
        birthday: memberBirthday,
        points: pointsForNewMembers,
        monthCents: 0,
        cents: 0,
        form: '扫码付款时加入',
      })
      return ok(null, '注册成功')
    }),
    getMyCardList: requireLogin(({ page }, { me }) => {
      const memberships = shopMembers.filter(({ user_id }) => user_id === me.id)
      return ok(paginate(memberships.map(toMembershipCard), page))
    }),
    getMyCard: requireLogin(({ card_id }, { me }) => {
      // The card must also belong to the caller, so nobody can read another member's card by
      // changing the id.
      const member = shopMembers.find(({ id, user_id }) => id === Number(card_id) && user_id === me.id)
      return member ? ok(toMembershipCard(member)) : refuse('没有找到这张会员卡')
    }),
    getLotteryInfo: requireLogin(({ merchant_message_id }, { me }) => {
      const { lottery } = getMembershipScheme(merchant_message_id)
      return ok({
        integral: findShopMembership(me.id, merchant_message_id)?.points ?? 0,
        lottery: lottery?.open
          ? { integral: lottery.integral, number: lottery.number, prizes: JSON.stringify(lottery.prizes) }
          : null,
      })
    }),
    LotteryDraw: requireLogin(({ merchant_message_id }, { me }) => {
      const { lottery, merchant_id } = getMembershipScheme(merchant_message_id)
      const member = findShopMembership(me.id, merchant_message_id)
      if (!lottery?.open) return refuse('商家暂未开启抽奖')
      if (!member) return refuse('您还不是会员')
      // A balance equal to the price is enough, and the draw then leaves 0 points.
      if (member.points < lottery.integral) return refuse('积分不足')
      const now = nowInSeconds()
      // Counts losing draws too, since they are stored like the others. Refused attempts add no
      // row and do not use up the limit.
      const drawsToday = lotteryDraws.filter(({ member_id, time }) => member_id === member.id && isSameDay(time, now))
      if (drawsToday.length >= lottery.number) return refuse('今天的次数用完了')
      // Points are taken only after the last check, so a refused draw costs nothing.
      member.points -= lottery.integral
      // Each draw wins the next cell instead of a random one, so that testers soon see every prize.
      const cell = lottery.prizes[lotteryDraws.length % lottery.prizes.length]!
      // The row keeps a copy of the cell, so prizes that were already won stay as they are if the
      // shop later edits its wheel.
      lotteryDraws.push({
        id: nextId(),
        merchant_id,
        member_id: member.id,
        time: now,
        ...cell,
        status: PrizeStatus.notCollected,
      })
      return ok({ ids: cell.ids })
    }),
    getMyPrize: requireLogin(({ page, merchant_message_id }, { me }) => {
      const member = findShopMembership(me.id, merchant_message_id)
      // For someone who is not a member, `member?.id` is undefined and matches no draw, so the
      // reply is an empty list instead of an error.
      const memberDraws = lotteryDraws.filter(({ member_id }) => member_id === member?.id)
      return ok(paginate(getWinningDraws(memberDraws).map(toPrizeRecord), page))
    }),

    getMemberList: requireMerchant(({ page }, shop) => {
      // The count and the birthdays below use the full list, while `member` holds one page of it.
      const members = getMembersOfShop(shop)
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
        birthday: getMembersWithUpcomingBirthday(members),
      })
    }),
    getMemberDetail: requireMerchant(({ member_id }, shop) => {
      const member = findMemberOfShop(shop, member_id)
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
      const member = findMemberOfShop(shop, member_id)
      if (!member) return refuse('没有找到这位会员')
      // A missing remark is stored as empty text, so this method can also clear a remark.
      member.member_remarks = String(member_remarks ?? '')
      return ok()
    }),
    memberGoodsList: requireMerchant((_fields, shop) => {
      const shopCoupons = couponsOnSale.filter(({ merchant_id }) => merchant_id === shop.id)
      return ok(shopCoupons.map(({ id, coupon_title }) => ({ id, coupon_title })))
    }),
    sendMemberBirthday: requireMerchant(sendMessageToOneMember),
    sendMemberMsg: requireMerchant((fields, shop) => sendMessageToMembers(getMembersOfShop(shop), fields, shop)),
    sendMemberOne: requireMerchant(sendMessageToOneMember),

    lotteryList: requireMerchant(({ page }, shop) => {
      const winningDraws = getWinningDraws(lotteryDraws.filter(({ merchant_id }) => merchant_id === shop.id))
      return ok({
        status: getLotteryStatus(shop.id),
        list: paginate(winningDraws, page, 15).map((draw) => {
          // The draw stores just the member's id. If no member has that id, the prize is still
          // listed, without a name or picture.
          const winner = shopMembers.find(({ id }) => id === draw.member_id)
          return { ...toPrizeRecord(draw), image: winner?.image, member_name: winner?.member_name }
        }),
      })
    }),
    changeStatus: requireMerchant((_fields, shop) => {
      const { lottery } = getMembershipScheme(shop.id)
      if (!lottery) return refuse('请先设置奖品')
      // The switch comes before the reply is built, so the status and the text describe the new
      // state.
      lottery.open = !lottery.open
      return ok(getLotteryStatus(shop.id), lottery.open ? '抽奖已开启' : '抽奖已关闭')
    }),
    doLotteryStatus: requireMerchant(({ id }, shop) => {
      const draw = lotteryDraws.find((row) => row.id === Number(id) && row.merchant_id === shop.id)
      // One comparison covers an unknown draw, another shop's draw and a prize that was already
      // collected, and all get the same message.
      if (draw?.status !== PrizeStatus.notCollected) return refuse('这个奖品已经核销')
      draw.status = PrizeStatus.collected
      return ok()
    }),
  },
}
