import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { redeemSmsCode } from '../../sms.ts'
import { diners, dinerStatus } from '../../data/diners.ts'
import { kindsWithGuestCode, getOrdersSoldBy } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { ballots, restaurants } from '../../data/restaurants.ts'
import { findShopByOwner } from '../../data/shops.ts'

/** What a shop has sold under this code, whole or by its last eight signs. */
const soldUnder = (code: unknown, me: Person) => {
  const typed = String(code ?? '').trim()
  return getOrdersSoldBy(findShopByOwner(me.id)).find(
    (one) => typed && [one.code, String(one.code ?? '').slice(-8)].includes(typed),
  )
}

const [ballotsADay, hoursBetween, votesEach] = [2, 3, 10]
/** Why somebody can't vote just now. */
function tooSoon(user: number) {
  const own = ballots.filter((one) => one.user === user)
  const midnight = new Date().setHours(0, 0, 0, 0) / 1000
  if (own.filter(({ time }) => time >= midnight).length >= ballotsADay) return '今天的两次机会用完了'
  return own.some(({ time }) => nowInSeconds() - time < hoursBetween * 3600) ? '3小时后可再次投票' : ''
}

/** Canteens for the old: who pays less, and handing out what was paid for. Also the election of restaurants. */
export const canteenArea: Area = {
  user: {
    getCanteen: requireLogin((_fields, { me }) => {
      const found = diners.find(({ user }) => user === me.id)
      if (!found) return ok(null)
      const { user: _user, sent: _sent, ...told } = found
      return ok({ ...told, status: dinerStatus(found) })
    }),
    my_canteen: requireLogin((fields, { me }) => {
      const { canteen_name, canteen_idcard, canteen_img, idcard_light, idcard_dark, code } = fields
      const before = diners.find(({ user }) => user === me.id)
      if (before && !before.remarks) return refuse('已经提交过了')
      if (!canteen_img || !idcard_light || !idcard_dark) return refuse('请上传本人照片和身份证正反面')
      if (!canteen_name) return refuse('请输入姓名')
      if (!/^\d{17}[\dX]$/i.test(canteen_idcard)) return refuse('身份证号不对')
      if (!redeemSmsCode(me.mobile, code)) return refuse('验证码不对')
      if (before) diners.splice(diners.indexOf(before), 1)
      const pictures = { canteen_img, idcard_light, idcard_dark }
      const who = { user: me.id, canteen_name, canteen_idcard, canteen_mobile: me.mobile }
      diners.push({ ...who, ...pictures, remarks: '', sent: nowInSeconds() })
      return ok()
    }),
    getCodeOrder: requireLogin(({ code, merchant_id }, { me }) => {
      const order = findShopByOwner(me.id)?.id === Number(merchant_id) && soldUnder(code, me)
      return order ? ok([order]) : refuse('没有找到订单')
    }),
    Canteen_code: requireLogin(({ code, code_img, type, order_number }, { me }) => {
      const order = soldUnder(code, me)
      const scannedOther = Number(type) === 2 && order?.order_number !== order_number
      if (!order || scannedOther || !kindsWithGuestCode.includes(order.order_type))
        return refuse('这个订单不能在这里核销')
      if (order.status !== OrderState.sent) return refuse('这个订单已经核销过了')
      if (order.order_type === OrderKind.meal && !code_img) return refuse('请记录核验者人像照片')
      order.status = OrderState.received
      return ok(null, '核销成功')
    }),
  },
  DiningRoom: {
    diningRoomList: () => ok(restaurants),
    diningVote: requireLogin(({ votes }, { me }) => {
      const given = (Array.isArray(votes) ? votes : []).map((vote) => ({ id: Number(vote.id), number: vote.number }))
      const sum = given.reduce((all, { number }) => all + Number(number), 0)
      if (!given.every(({ number }) => Number.isInteger(number) && number > 0) || !sum) return refuse('最少投一票')
      if (!given.every(({ id }) => restaurants.some((one) => one.id === id))) return refuse('没有找到这家餐厅')
      if (sum > votesEach) return refuse('每次最多10票')
      const why = tooSoon(me.id)
      if (why) return refuse(why)
      for (const one of restaurants) one.num += given.find(({ id }) => id === one.id)?.number ?? 0
      ballots.push({ user: me.id, time: nowInSeconds() })
      return ok(null, '投票成功')
    }),
  },
}
