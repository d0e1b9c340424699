import type { FeedOrder } from '../../../src/areas/farm/feeding/records.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paged, refuse, signedIn, type Area } from '../../area.ts'
import { forFarm } from '../../forFarm.ts'
import { nextId, now, table } from '../../kept.ts'
import { pic } from '../../pictures/paths.ts'
import { addressOf } from '../../town/addresses.ts'
import { farmId } from '../../town/farm.ts'
import { feedings, feedingsOf, pennedAt } from '../../town/feedings.ts'
import { farmOf, feeders } from '../../town/farmPeople.ts'
import { feeOf } from '../../town/fees.ts'
import { stalls } from '../../town/market.ts'
import { personById, type Person } from '../../town/people.ts'
import { shopById } from '../../town/shops.ts'
import { openCases } from './vet.ts'

/** What is left in the barns, in 斤. */
const stocks = table('feedStocks', () => [{ farm: farmId, siliao: 3260, gancao: 5400, qingzhu: 8150 }])
const stockOf = (farm: number) => {
  const known = stocks.find((one) => one.farm === farm)
  return known ?? stocks[stocks.push({ farm, siliao: 0, gancao: 0, qingzhu: 0 }) - 1]!
}
const feeds = { siliao: '精料', gancao: '干草', qingzhu: '青储' } as const
const kinds = Object.keys(feeds) as (keyof typeof feeds)[]

/** Whatever feed is among the goods that somebody has paid for lies in the barn of his farm. */
export function storeFeed(me: Person, bought: FeedOrder['good']) {
  const farm = farmOf(me)
  if (!farm) return
  const onSale = stalls.flatMap(({ goods }) => goods)
  for (const { good_name, order_num } of bought ?? []) {
    const feed = onSale.find(([name]) => name === good_name)?.[5]
    if (feed) stockOf(farm)[feed[0]] += feed[1] * Number(order_num)
  }
}

/** An order has the number of its fee at the cashier's. */
interface Ordered extends FeedOrder {
  id: number
  user_id: number
}
const line = (good_name: string, picture: string, good_price: number, good_price_unit: string, order_num: number) => ({
  good_name,
  good_img_thumbnail: picture,
  good_price: good_price.toFixed(2),
  good_price_unit,
  order_num,
})
export const feedOrders = table('feedOrders', (): Ordered[] => [
  {
    id: 6021,
    user_id: 103,
    order_address: 21,
    good: [
      line('玉米粉 50 公斤', pic('ear-of-corn', 'amber'), 132, '袋', 6),
      line('育肥精料 40 公斤', pic('package', 'sand'), 148, '袋', 4),
    ],
  },
  {
    id: 6022,
    user_id: 103,
    order_address: 22,
    good: [line('青贮玉米 1 吨', pic('seedling', 'green'), 480, '吨', 3)],
  },
  {
    id: 6023,
    user_id: 103,
    order_address: 21,
    good: [line('豆粕 50 公斤', pic('beans', 'sand'), 205, '袋', 25)],
  },
])
const seen = ({ user_id, ...order }: Ordered): FeedOrder => {
  const { shopId, order_price } = feeOf(order.id)!
  const { merchant_name } = shopById(shopId) ?? {}
  return { ...order, merchant_name: { merchant_name }, order_price, deposit: order_price }
}
const unpaid = (user: number) => feedOrders.filter((one) => one.user_id === user && feeOf(one.id)?.status === 1)

/** Feeding the cattle, and paying for their feed. */
export const feedingArea: Area = {
  cattel: {
    baseInfo: forFarm((_fields, farm) => {
      const { merchant_name, merchant_img, merchant_sketch, user_id } = shopById(farm)!
      const owner = personById(user_id)
      const feeder = feeders.find((one) => one.farm === farm)
      const { siliao, gancao, qingzhu } = stockOf(farm)
      const [niuAll, niuNoHealth] = [pennedAt(farm), openCases(farm).length]
      return ok({
        guanliyuan: feeder?.boss_name ?? owner?.record.user_nickname,
        guanliyuan_phone: feeder?.phone ?? owner?.mobile,
        merchant_name,
        merchant_img,
        merchant_sketch,
        siliao,
        gancao,
        qingzhu,
        niuAll,
        niuNoHealth,
        niuHealth: niuAll - niuNoHealth,
      })
    }),
    touwei: forFarm((fields, farm, me) => {
      const used = kinds.map((kind) => [kind, Number(fields[kind] || 0)] as const)
      if (!used.every(([, amount]) => amount >= 0)) return refuse('请输入正确的斤数')
      if (Number(fields.siliao || 0) < 1) return refuse('饲料斤数不低于1斤')
      const stock = stockOf(farm)
      const short = used.find(([kind, amount]) => amount > stock[kind])
      if (short) return refuse(`${feeds[short[0]]}余量不够`)
      for (const [kind, amount] of used) stock[kind] -= amount
      const told = (name: keyof typeof fields) => String(fields[name] ?? '')
      feedings.push({
        id: nextId(feedings),
        farm,
        create_at: formatTime(now()),
        niu_num: pennedAt(farm),
        caozuoyuan: me.record.user_nickname,
        siliao: told('siliao'),
        gancao: told('gancao'),
        qingzhu: told('qingzhu'),
        descc: told('descc'),
        address: told('address'),
      })
      return ok(null, '喂食成功')
    }),
    touweiList: forFarm(({ page }, farm) => ok(paged(feedingsOf(farm), page, 20))),

    getPayOrderList: signedIn(({ page }, { me }) => ok(paged(unpaid(me.id), page).map(seen))),
    changeAddress: signedIn(({ address_id, order_id }, { me }) => {
      const order = unpaid(me.id).find(({ id }) => id === Number(order_id))
      if (!order) return refuse('订单已经付过了')
      const address = addressOf(me.id, address_id)
      if (!address) return refuse('没有找到地址')
      order.order_address = address.id
      return ok(null, '修改成功')
    }),
  },
}
