/*
 * Handles three separate services on shared in-memory records: applications for meal subsidies,
 * redemption of paid orders by merchants, and voting for restaurants. An application is stored
 * once per user, and its status is calculated whenever it is read. Redemption looks up a code
 * among the orders of the merchant's own shop and moves the order from sent to received. A ballot
 * passes all its checks before it changes the restaurants' totals, and is then recorded with its
 * time so that later ballots can be limited.
 */
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { mealSubsidyApplications, getMealSubsidyStatus } from '../../data/mealSubsidyApplications.ts'
import { kindsWithGuestCode, getOrdersSoldBy } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { ballots, restaurants } from '../../data/restaurants.ts'
import { findShopByOwner } from '../../data/shops.ts'
import { redeemSmsCode } from '../../sms.ts'
import { nowInSeconds } from '../../tables.ts'

/** Finds an order from the merchant's shop by its redemption code or by the last eight characters of the code. */
function findSoldOrderByCode(code: unknown, merchant: Person) {
  const enteredCode = String(code ?? '').trim()
  // Needed because an order without a code has empty `lastCharacters`, which an empty input would
  // match.
  if (!enteredCode) return undefined
  return getOrdersSoldBy(findShopByOwner(merchant.id)).find((order) => {
    const lastCharacters = String(order.code ?? '').slice(-8)
    return enteredCode === order.code || enteredCode === lastCharacters
  })
}

/**
 * The refusal messages repeat these three limits as fixed text, so change both together.
 */
const maxBallotsPerDay = 2
const hoursBetweenBallots = 3
const maxVotesPerBallot = 10

/** Returns the reason why the user can't vote for restaurants right now, or an empty string if voting is allowed. */
function findRestaurantVotingError(userId: number) {
  const userBallots = ballots.filter((ballot) => ballot.user === userId)
  const startOfToday = new Date().setHours(0, 0, 0, 0) / 1000
  const ballotsToday = userBallots.filter(({ time }) => time >= startOfToday)
  // Checked before the waiting time, so a user who has just cast the second ballot of the day
  // learns that no more are left today.
  if (ballotsToday.length >= maxBallotsPerDay) return '今天的两次机会用完了'

  const waitingTimeInSeconds = hoursBetweenBallots * 3600
  // Looks at all of the user's ballots, not just today's. After a ballot at 23:00 the user has to
  // wait until 02:00, even though a new day has begun. Exactly 10,800 seconds later, voting is
  // allowed again.
  const hasVotedRecently = userBallots.some(({ time }) => nowInSeconds() - time < waitingTimeInSeconds)
  return hasVotedRecently ? '3小时后可再次投票' : ''
}

/** Meal subsidies for elderly people, redemption of paid meals and homestays, and the vote for the best restaurants. */
export const canteenArea: Area = {
  user: {
    getCanteen: requireLogin((_fields, { me }) => {
      const application = mealSubsidyApplications.find(({ user }) => user === me.id)
      // Not having applied yet is a normal state, so the reply is a success without data.
      if (!application) return ok(null)
      const { user: _user, submittedAt: _sent, ...publicFields } = application
      return ok({ ...publicFields, status: getMealSubsidyStatus(application) })
    }),
    my_canteen: requireLogin((fields, { me }) => {
      const { canteen_name, canteen_idcard, canteen_img, idcard_light, idcard_dark, code } = fields
      const previousApplication = mealSubsidyApplications.find(({ user }) => user === me.id)
      // Users can only apply again after a rejection. Rejected applications have remarks.
      if (previousApplication && !previousApplication.remarks) return refuse('已经提交过了')
      if (!canteen_img || !idcard_light || !idcard_dark) return refuse('请上传本人照片和身份证正反面')
      if (!canteen_name) return refuse('请输入姓名')
      // Accepts 17 digits followed by a digit or an X in either case.
      if (!/^\d{17}[\dX]$/i.test(canteen_idcard)) return refuse('身份证号不对')
      if (!redeemSmsCode(me.mobile, code)) return refuse('验证码不对')

      // Replaces the rejected application, so that each user has at most one and `find` can't
      // return an outdated one. This happens after all checks, so a refused attempt leaves the old
      // application and its remarks in place.
      if (previousApplication) mealSubsidyApplications.splice(mealSubsidyApplications.indexOf(previousApplication), 1)
      mealSubsidyApplications.push({
        user: me.id,
        canteen_name,
        canteen_idcard,
        canteen_mobile: me.mobile,
        canteen_img,
        idcard_light,
        idcard_dark,
        remarks: '',
        submittedAt: nowInSeconds(),
      })
      return ok()
    }),
    getCodeOrder: requireLogin(({ code, merchant_id }, { me }) => {
      const isOwnShop = findShopByOwner(me.id)?.id === Number(merchant_id)
      // Another shop's ID leads to the same refusal as an unknown code.
      const order = isOwnShop ? findSoldOrderByCode(code, me) : undefined
      return order ? ok([order]) : refuse('没有找到订单')
    }),
    Canteen_code: requireLogin(({ code, code_img, type, order_number }, { me }) => {
      const order = findSoldOrderByCode(code, me)
      const isScanned = Number(type) === 2
      // For type 2, the request must also name the number of the order that the code belongs to.
      // Other types ignore `order_number`.
      const isOtherOrder = isScanned && order?.order_number !== order_number
      if (!order || isOtherOrder || !kindsWithGuestCode.includes(order.order_type)) {
        return refuse('这个订单不能在这里核销')
      }
      // Only orders in the state `sent` can be redeemed, so the same code can't be used twice.
      if (order.status !== OrderState.sent) return refuse('这个订单已经核销过了')
      if (order.order_type === OrderKind.meal && !code_img) return refuse('请记录核验者人像照片')
      // Changes the stored order itself. From now on, `isOrderCompleted` counts it in the shop's
      // statistics.
      order.status = OrderState.received
      return ok(null, '核销成功')
    }),
  },
  DiningRoom: {
    diningRoomList: () => ok(restaurants),
    diningVote: requireLogin(({ votes }, { me }) => {
      // Anything that isn't a list becomes an empty ballot, which is refused below. `number` stays
      // as it was sent, so that its type can be checked.
      const ballot = (Array.isArray(votes) ? votes : []).map((vote) => ({ id: Number(vote.id), number: vote.number }))
      const voteCount = ballot.reduce((sum, { number }) => sum + Number(number), 0)
      // `Number.isInteger` also rejects text such as '3'. Otherwise, adding it to `restaurant.num`
      // would join text instead of adding numbers.
      const hasValidCounts = ballot.every(({ number }) => Number.isInteger(number) && number > 0)
      // `every` is true for an empty ballot, so the check of `voteCount` is what refuses it.
      if (!hasValidCounts || !voteCount) return refuse('最少投一票')
      const areRestaurantsKnown = ballot.every(({ id }) => restaurants.some((restaurant) => restaurant.id === id))
      if (!areRestaurantsKnown) return refuse('没有找到这家餐厅')
      // The limit applies to the whole ballot: 6 and 4 votes for two restaurants are accepted, 6
      // and 5 are refused.
      if (voteCount > maxVotesPerBallot) return refuse('每次最多10票')
      const votingTimeError = findRestaurantVotingError(me.id)
      if (votingTimeError) return refuse(votingTimeError)

      for (const restaurant of restaurants) {
        restaurant.num += ballot.find(({ id }) => id === restaurant.id)?.number ?? 0
      }
      // Stores one entry per ballot, however many votes it contains, because the daily limit
      // counts ballots.
      ballots.push({ user: me.id, time: nowInSeconds() })
      return ok(null, '投票成功')
    }),
  },
}
