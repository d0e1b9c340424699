import type { MemberOrder } from '../../../src/areas/city/memberShop/orders.ts'
import type { MemberGoods, ShopMember, ShopSite } from '../../../src/areas/city/memberShop/shop.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paged, refuse, signedIn, type Area, type Fields, type Reply } from '../../area.ts'
import { hoursAgo, nextId, now, table, timeAgo } from '../../kept.ts'
import { payable } from '../../pay.ts'
import { pic, type Tint } from '../../pictures/paths.ts'
import { tell } from '../../town/notices.ts'
import type { Person } from '../../town/people.ts'

const [member, picker, deliverer, stranger] = [1, 2, 3, 4]
const staff: Record<number, number> = { 109: picker, 104: deliverer }

interface Member extends ShopMember {
  person: number
  type: number
  name: string
  phone: string
  /** Points, in hundredths: one pays for one yuan. */
  cents: number
}
export const shopMembers = table('unionMembers', (): Member[] => [
  {
    person: 101,
    type: 1,
    name: '林小满',
    phone: '13800000001',
    cents: 8600,
    dname: '工会女工部',
    address: '青禾县桑溪镇槐树街 20 号二楼',
  },
  {
    person: 102,
    type: 2,
    name: '周德海',
    phone: '13800000002',
    cents: 0,
    dname: '桑溪镇分会',
    address: '青禾县桑溪镇槐树街 12 号',
  },
])
const seenMember = ({ person: _person, cents, ...one }: Member): ShopMember => ({ ...one, integral: cents / 100 })
const memberByPhone = (phone: unknown) => shopMembers.find((one) => one.phone === String(phone))

const roleOf = ({ id }: Person) => staff[id] ?? (shopMembers.some(({ person }) => person === id) ? member : stranger)
const only =
  (role: number) =>
  <Answer, Words = string, Asked = Fields>(answer: (fields: Asked, me: Person) => Reply<Answer, Words>) =>
    signedIn((fields: Asked, { me }) => (roleOf(me) === role ? answer(fields, me) : refuse('暂无权限')))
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

const classes = [
  { id: 1, FullName: '粮油', thumb: pic('cooked-rice', 'amber') },
  { id: 2, FullName: '日用', thumb: pic('bucket', 'blue') },
  { id: 3, FullName: '茶点', thumb: pic('teacup-without-handle', 'green') },
  { id: 4, FullName: '节礼', thumb: pic('wrapped-gift', 'red') },
]

interface Goods extends MemberGoods {
  id: number
  cate: number
}
const goods = table('memberGoods', (): Goods[] =>
  (
    [
      [1, '桑溪新米 5 公斤', 39.9, '袋', 'cooked-rice', 'red'],
      [1, '菜籽油 5 升', 78, '桶', 'jar', 'amber'],
      [1, '南坡土蜂蜜 500 克', 46.5, '瓶', 'honey-pot', 'amber'],
      [1, '红芸豆 1 公斤', 12.5, '袋', 'beans', 'red'],
      [1, '散养土鸡蛋 30 枚', 36, '盒', 'egg', 'sand'],
      [2, '抽纸 24 包', 42.8, '提', 'roll-of-paper', 'blue'],
      [2, '老肥皂 & 皂盒', 3.3, '块', 'soap', 'teal'],
      [2, '加厚棉袜', 9.9, '双', 'socks', 'sand'],
      [2, '竹扫把', 15, '把', 'broom', 'green'],
      [2, '铁皮水桶', 28, '只', 'bucket', 'blue'],
      [3, '南坡绿茶 250 克', 68, '罐', 'teacup-without-handle', 'green'],
      [3, '桃酥 1 公斤', 22, '盒', 'cookie', 'sand'],
      [3, '炒花生 500 克', 9.5, '袋', 'peanuts', 'sand'],
      [4, '年货大礼包', 168, '份', 'wrapped-gift', 'red'],
      [4, '红灯笼一对', 35, '对', 'red-paper-lantern', 'red'],
    ] as [number, string, number, string, string, Tint][]
  ).map(([cate, FullName, price, UnitName, drawing, tint], index) => ({
    id: index + 1,
    cate,
    FullName,
    UnitName,
    retailprice: price.toFixed(2),
    thumb: drawing && pic(drawing, tint),
    safe_stock_status: FullName === '竹扫把' ? 2 : 1,
    content: `<p>${FullName.replace('&', '&amp;')}，会员价。到提货点凭取货码领取。</p>`,
  })),
)
const goodsById = (id: unknown) => goods.find((one) => one.id === Number(id))
const seenGoods = ({ cate: _cate, content: _content, ...one }: Goods): MemberGoods => one

const carts = table('memberCarts', () => [
  { person: 101, good: 7, num: 2 },
  { person: 101, good: 4, num: 1 },
  { person: 101, good: 9, num: 1 },
])
const lineOf = (me: Member, id: unknown) =>
  carts.find(({ person, good }) => person === me.person && good === Number(id))
const takeOut = (line: (typeof carts)[number]) => void carts.splice(carts.indexOf(line), 1)

const site: ShopSite = { vtsc_address: '青禾县工会大院 1 号楼底层', shopTime: [9, 18], psMoney: '5.00' }

const [placed, picked, underWay, finished, returned, unpaid] = [1, 2, 3, 4, 5, 6]
interface Order extends MemberOrder {
  id: number
  person: number
  status: number
  type: number
  /** What its points didn't cover, in cents, and what they did. */
  short: number
  points: number
  placedAt: number
  speed: { title: string; time: string; content: string }[]
}

const step = (title: string, content: string, time = now()) => ({ title, content, time: formatTime(time) })
const linesOf = (wanted: readonly { id?: unknown; num?: unknown }[]) =>
  wanted.map(({ id, num }) => {
    const one = goodsById(id)!
    const cents = toCents(one.retailprice) * Number(num)
    return {
      cents,
      good_thumb: one.thumb ?? '',
      good_FullName: one.FullName,
      good_retailprice: one.retailprice,
      UnitName: one.UnitName,
      good_num: Number(num),
      good_allMoney: toYuan(cents),
    }
  })

function newOrder(
  me: Member,
  id: number,
  type: number,
  wanted: { id: number; num: number }[],
  placedAt: number,
): Order {
  const lines = linesOf(wanted)
  const fee = type === 2 ? toCents(site.psMoney) : 0
  const cents = lines.reduce((sum, line) => sum + line.cents, fee)
  return {
    id,
    type,
    placedAt,
    person: me.person,
    status: placed,
    short: 0,
    points: cents,
    order_no: `GH20261223${String(id).slice(-4)}`,
    pick_up_code: `${(id * 7919) % 900_000}`.padStart(6, '1'),
    price: toYuan(cents),
    send_money: toYuan(fee),
    psMoney: toYuan(fee),
    goods: lines.map(({ cents: _cents, ...line }) => line),
    speed: [step('已下单', '等待拣货', placedAt)],
    user_address: me.address,
    create_time: formatTime(placedAt),
  }
}

const steps = [
  ['已下单', '等待拣货'],
  ['拣货成功', '货已备好'],
  ['配送中', '配送员已出发'],
] as const

/** Beyond the numbers of all other orders, which are paid by the same road. */
const firstId = 8_400_001
export const memberOrders = table('memberOrders', (): Order[] => {
  const [xiaoman, dehai] = shopMembers as [Member, Member]
  const past = (
    me: Member,
    type: number,
    status: number,
    hours: number,
    wanted: [id: number, num: number][],
    at: number,
  ): Order => ({
    ...newOrder(
      me,
      firstId + at,
      type,
      wanted.map(([id, num]) => ({ id, num })),
      hoursAgo(hours),
    ),
    status,
    speed: steps
      .slice(0, { [placed]: 1, [picked]: 2, [underWay]: 3 }[status] ?? 2)
      .map(([title, words], index) => step(title, words, hoursAgo(hours - index))),
  })
  return [
    past(xiaoman, 2, picked, 3, [[1, 1]], 0),
    past(
      dehai,
      1,
      placed,
      5,
      [
        [6, 1],
        [7, 4],
        [12, 1],
      ],
      1,
    ),
    past(dehai, 1, picked, 28, [[3, 1]], 2),
    past(xiaoman, 2, underWay, 30, [[11, 1]], 3),
    past(
      xiaoman,
      1,
      finished,
      24 * 9,
      [
        [5, 1],
        [13, 2],
      ],
      4,
    ),
    past(xiaoman, 1, returned, 24 * 20, [[10, 1]], 5),
  ]
})

const deductions = table('pointDeductions', () => [{ person: 101, create_at: timeAgo(24 * 12), integral: 20 }])

/** Points wait ten minutes for the money that is missing. */
const patience = 600
function giveBack(order: Order, why: string) {
  order.status = returned
  order.speed.push(step('已取消', why))
  shopMembers.find(({ person }) => person === order.person)!.cents += order.points
}
function current() {
  for (const order of memberOrders) {
    if (order.status === unpaid && now() - order.placedAt > patience) giveBack(order, '没有付款，积分已返还')
  }
  return memberOrders.toSorted((one, other) => other.placedAt - one.placedAt)
}
const orderById = (id: unknown) => current().find((one) => one.id === Number(id))

/** It waits at the counter, or for who brings it: he finds there where to. */
function tellPicked({ id, type, person }: Order) {
  const page = `/pages/Vantel/user/orderStatus?orderId=${id}`
  if (type === 1) return tell(person, '会员店的货备好了，可以来取', page)
  for (const [who, role] of Object.entries(staff)) if (role === deliverer) tell(Number(who), '会员店有货要送', page)
  return undefined
}

const seenOrder = ({ person: _p, short: _s, points: _c, placedAt: _a, speed: _v, ...order }: Order): MemberOrder =>
  order
const staffView = (order: Order): MemberOrder => {
  const { name, dname, type } = shopMembers.find(({ person }) => person === order.person)!
  return { ...seenOrder(order), uname: name, dname, utype: type === 1 ? '正式会员' : '普通会员', payed: '已付款' }
}

payable(23, {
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
    paged(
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
    checkUserType: signedIn((_fields, { me }) => {
      const type = roleOf(me)
      return ok({ type }, ['', '欢迎会员', '欢迎拣货员', '欢迎配送员', '您还不是会员'][type])
    }),
    getUserInfo: byMember((_fields, me) => ok(seenMember(me))),
    getPhone: byMember(() => ok({ phone: '0771-6812300' })),
    getSite: byMember(() => ok(null, site)),

    getCate: byMember(() => ok(classes)),
    indexGoods: byMember(({ page }) => ok(paged(goods, page).map(seenGoods))),
    getGoodsFormCate: byMember(({ page, cateId }) =>
      ok(
        paged(
          goods.filter(({ cate }) => cate === Number(cateId)),
          page,
        ).map(seenGoods),
      ),
    ),
    getGoodsFormSearch: byMember(({ page, FullName = '' }) =>
      ok(
        paged(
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
      const order = newOrder(me, nextId(memberOrders), brought ? 2 : 1, wanted, now())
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
        paged(
          current().filter((order) => order.person === me.person && (ofMember[Number(status)] ?? all)(order)),
          page,
        ).map(seenOrder),
      ),
    ),
    orderDetail: signedIn(({ orderId }, { me }) => {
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
    getNum: signedIn(({ userType }, { me }) => {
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
      deductions.unshift({ person: found.person, create_at: formatTime(now()), integral: cents / 100 })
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
