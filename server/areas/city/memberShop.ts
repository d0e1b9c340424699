import type { MemberOrder } from '../../../src/areas/city/memberShop/orders.ts'
import type { MemberGoods, ShopMember } from '../../../src/areas/city/memberShop/shop.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import {
  finished,
  memberOrders,
  newOrder,
  picked,
  placed,
  returned,
  step,
  underWay,
  unpaid,
  type Order,
} from '../../data/memberOrders.ts'
import {
  carts,
  classes,
  deductions,
  deliverer,
  goods,
  goodsById,
  member,
  picker,
  roleOf,
  shopMembers,
  site,
  staff,
  type Goods,
  type Member,
} from '../../data/memberShop.ts'
import { notify } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'

const seenMember = ({ person: _person, cents, ...one }: Member): ShopMember => ({ ...one, integral: cents / 100 })
const memberByPhone = (phone: unknown) => shopMembers.find((one) => one.phone === String(phone))

const only =
  (role: number) =>
  <Answer, Words = string, Asked = Fields>(answer: (fields: Asked, me: Person) => Reply<Answer, Words>) =>
    requireLogin((fields: Asked, { me }) => (roleOf(me) === role ? answer(fields, me) : refuse('暂无权限')))
const byMember = <Answer, Words = string, Asked = Fields>(
  answer: (fields: Asked, me: Member) => Reply<Answer, Words>,
) =>
  only(member)((fields: Asked, me) =>
    answer(
      fields,
      shopMembers.find(({ person }) => person === me.id)!,
    ),
  )
const byPicker = only(picker)
const byDeliverer = only(deliverer)

const seenGoods = ({ cate: _cate, content: _content, ...one }: Goods): MemberGoods => one

const lineOf = (me: Member, id: unknown) =>
  carts.find(({ person, good }) => person === me.person && good === Number(id))
const takeOut = (line: (typeof carts)[number]) => void carts.splice(carts.indexOf(line), 1)

/** Points wait ten minutes for the money that is missing. */
const patience = 600
function giveBack(order: Order, why: string) {
  order.status = returned
  order.speed.push(step('已取消', why))
  shopMembers.find(({ person }) => person === order.person)!.cents += order.points
}
function current() {
  for (const order of memberOrders) {
    if (order.status === unpaid && nowInSeconds() - order.placedAt > patience) giveBack(order, '没有付款，积分已返还')
  }
  return memberOrders.toSorted((one, other) => other.placedAt - one.placedAt)
}
const orderById = (id: unknown) => current().find((one) => one.id === Number(id))

/** It waits at the counter, or for who brings it: he finds there where to. */
function tellPicked({ id, type, person }: Order) {
  const page = `/pages/Vantel/user/orderStatus?orderId=${id}`
  if (type === 1) return notify(person, '会员店的货备好了，可以来取', page)
  for (const [who, role] of Object.entries(staff)) if (role === deliverer) notify(Number(who), '会员店有货要送', page)
  return undefined
}

const seenOrder = ({ person: _p, short: _s, points: _c, placedAt: _a, speed: _v, ...order }: Order): MemberOrder =>
  order
const staffView = (order: Order): MemberOrder => {
  const { name, dname, type } = shopMembers.find(({ person }) => person === order.person)!
  return { ...seenOrder(order), uname: name, dname, utype: type === 1 ? '正式会员' : '普通会员', payed: '已付款' }
}

registerOrderKind(OrderKind.memberShop, {
  price: ({ orderId }, me) => {
    const order = orderById(orderId)
    return order?.person === me.id && order.status === unpaid ? order.short : '订单不用再付款'
  },
  paid: ({ orderId }) => {
    const order = orderById(orderId)!
    order.status = placed
    order.speed.push(step('已付款', '等待拣货'))
    return order.id
  },
})

function wantedOf(text: unknown) {
  try {
    const rows = JSON.parse(String(text)) as { id: number; num: number }[]
    const isGood = ({ id, num }: { id: number; num: number }) =>
      goodsById(id)?.safe_stock_status === 1 && Number.isInteger(Number(num)) && Number(num) > 0
    return rows.length && rows.every(isGood) ? rows : undefined
  } catch {
    return undefined
  }
}

/** Which orders stand under each tab: of the member, the picker's two queues, and the deliverer. */
const isOpen = ({ status }: Order) => [placed, picked, underWay, unpaid].includes(status)
const has = (status: number) => (order: Order) => order.status === status
const all = () => true
const ofMember = [all, isOpen, has(finished), has(returned)]
const toPick = [
  ({ status }: Order) => status !== unpaid,
  has(placed),
  ({ status }: Order) => [picked, underWay, finished].includes(status),
  has(returned),
]
const fetched = ({ type }: Order) => type === 1
const toHandOver = [all, ({ status }: Order) => status === placed || status === picked, has(finished), has(returned)]
const toBring = [all, has(picked), has(underWay), has(finished)]

function queueOf(type: number, tab: unknown) {
  const fits = ({ 1: toPick, 2: toHandOver, 3: toBring }[type] ?? [])[Number(tab)] ?? (() => false)
  const belongs = (order: Order) => type === 1 || fetched(order) === (type === 2)
  return current().filter((order) => belongs(order) && fits(order))
}
const rowsOf = (type: number, { status, page, phone = '' }: Fields) =>
  ok(
    paginate(
      queueOf(type, status).filter((order) => String(order.pick_up_code).includes(String(phone).trim())),
      page,
    ).map(staffView),
  )

/** Moves an order on, if it is where the deed begins. */
function move(id: unknown, from: readonly number[], to: number, title: string, words: string) {
  const order = orderById(id)
  if (!order || !from.includes(order.status)) return refuse('订单状态已经变了')
  order.status = to
  order.speed.push(step(title, words))
  return ok(null, title)
}

/** The shop that a trade union keeps for its members. */
export const memberShopArea: Area = {
  vantel: {
    checkUserType: requireLogin((_fields, { me }) => {
      const type = roleOf(me)
      return ok({ type }, ['', '欢迎会员', '欢迎拣货员', '欢迎配送员', '您还不是会员'][type])
    }),
    getUserInfo: byMember((_fields, me) => ok(seenMember(me))),
    getPhone: byMember(() => ok({ phone: '0771-6812300' })),
    getSite: byMember(() => ok(null, site)),

    getCate: byMember(() => ok(classes)),
    indexGoods: byMember(({ page }) => ok(paginate(goods, page).map(seenGoods))),
    getGoodsFormCate: byMember(({ page, cateId }) =>
      ok(
        paginate(
          goods.filter(({ cate }) => cate === Number(cateId)),
          page,
        ).map(seenGoods),
      ),
    ),
    getGoodsFormSearch: byMember(({ page, FullName = '' }) =>
      ok(
        paginate(
          goods.filter((one) => one.FullName!.includes(String(FullName).trim())),
          page,
        ).map(seenGoods),
      ),
    ),
    goodsDetail: byMember(({ goodId }) => {
      const one = goodsById(goodId)
      return one ? ok({ ...seenGoods(one), content: one.content }) : refuse('商品不存在')
    }),
    myCar: byMember((_fields, me) =>
      ok(
        carts
          .filter(({ person }) => person === me.person)
          .map(({ good, num }) => ({ ...seenGoods(goodsById(good)!), good_num: num })),
      ),
    ),
    addCar: byMember(({ goodId, type }, me) => {
      if (goodsById(goodId)?.safe_stock_status !== 1) return refuse('商品已下架')
      const line = lineOf(me, goodId)
      if (Number(type) === 2) {
        if (!line || line.num < 2) return refuse('数量不能再少了')
        line.num--
      } else if (line) line.num++
      else carts.unshift({ person: me.person, good: Number(goodId), num: 1 })
      return ok()
    }),
    delCar: byMember(({ goodId }, me) => {
      const line = lineOf(me, goodId)
      if (line) takeOut(line)
      return line ? ok() : refuse('购物车里没有这件商品')
    }),

    makeOrder: byMember(({ type, form, orderData }, me) => {
      const wanted = wantedOf(orderData)
      if (!wanted) return refuse('有商品已下架，请重新选择')
      const brought = Number(type) === 2
      if (brought && me.type !== 1) return refuse('只能自提')
      const order = newOrder(me, nextId(memberOrders), brought ? 2 : 1, wanted, nowInSeconds())
      const points = Math.min(me.type === 1 ? me.cents : 0, order.points)
      Object.assign(order, { points, short: order.points - points })
      me.cents -= points
      memberOrders.push(order)
      if (Number(form) === 1) {
        for (const { id } of wanted) {
          const line = lineOf(me, id)
          if (line) takeOut(line)
        }
      }
      if (!order.short) return ok(null, '下单成功')
      order.status = unpaid
      order.speed = [step('已下单', '等待付款')]
      return { code: 2, msg: '积分不足', data: { money: order.short / 100, orderId: order.id } }
    }),
    cancel: byMember(({ orderId }, me) => {
      const order = orderById(orderId)
      if (order?.person !== me.person || order.status !== unpaid) return refuse('订单不能取消')
      giveBack(order, '会员取消了订单，积分已返还')
      return ok(null, '取消成功')
    }),
    getUserOrder: byMember(({ status, page }, me) =>
      ok(
        paginate(
          current().filter((order) => order.person === me.person && (ofMember[Number(status)] ?? all)(order)),
          page,
        ).map(seenOrder),
      ),
    ),
    orderDetail: requireLogin(({ orderId }, { me }) => {
      const order = orderById(orderId)
      const brings =
        roleOf(me) === deliverer && order?.type === 2 && [picked, underWay, finished].includes(order.status)
      if (!order || !(brings || order.person === me.id)) return refuse('订单不存在')
      const { name, phone } = shopMembers.find(({ person }) => person === order.person)!
      return ok({
        ...seenOrder(order),
        speed: order.speed.toReversed(),
        ...(brings && { user_address: `${name} ${phone} ${order.user_address}` }),
      })
    }),

    pickingOrder: byPicker((fields) => rowsOf(Number(fields.type) === 2 ? 2 : 1, fields)),
    getNum: requireLogin(({ userType }, { me }) => {
      const type = Number(userType)
      if (roleOf(me) !== (type === 3 ? deliverer : picker)) return refuse('暂无权限')
      return ok({ a: queueOf(type, 1).length, ...(type === 3 && { b: queueOf(3, 2).length }) })
    }),
    pickOrderStatus: byPicker(({ orderId }) => {
      const reply = move(orderId, [placed], picked, '拣货成功', '货已备好')
      if (reply.code === 1) tellPicked(orderById(orderId)!)
      return reply
    }),
    ztOrderStatus: byPicker(({ orderId }) => move(orderId, [placed, picked], finished, '提货成功', '会员已取走')),
    sendOrder: byDeliverer((fields) => rowsOf(3, fields)),
    sendOrderStatus: byDeliverer(({ orderId, status }) =>
      Number(status) === underWay
        ? move(orderId, [picked], underWay, '配送中', '配送员已出发')
        : move(orderId, [underWay], finished, '已送达', '会员已收到'),
    ),

    getUserInfoFoemPhone: byPicker(({ phone }) => {
      const found = memberByPhone(phone)
      return found ? ok(seenMember(found)) : refuse('没有找到会员')
    }),
    reduceIntegral: byPicker(({ phone, integral }) => {
      const found = memberByPhone(phone)
      const cents = toCents(integral)
      if (!found || cents <= 0) return refuse('请输入扣除的积分')
      if (found.cents < cents) return refuse('积分不足！')
      found.cents -= cents
      deductions.unshift({ person: found.person, create_at: formatTime(nowInSeconds()), integral: cents / 100 })
      return ok(null, '扣除成功')
    }),
    integralList: byMember((_fields, me) =>
      ok(
        deductions
          .filter(({ person }) => person === me.person)
          .map(({ create_at, integral }) => ({ create_at, integral })),
      ),
    ),
  },
}
