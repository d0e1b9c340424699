import type { FeedOrder } from '../../../src/areas/farm/feeding/records.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'
import { farmId } from '../../data/farm.ts'
import { feedings, getFeedings, pennedAt } from '../../data/feedings.ts'
import { findFarmId, feeders } from '../../data/farmPeople.ts'
import { findFee } from '../../data/fees.ts'
import { stalls } from '../../data/market.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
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
  const farm = findFarmId(me)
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
      line('玉米粉 50 公斤', getPicturePath('ear-of-corn', 'amber'), 132, '袋', 6),
      line('育肥精料 40 公斤', getPicturePath('package', 'sand'), 148, '袋', 4),
    ],
  },
  {
    id: 6022,
    user_id: 103,
    order_address: 22,
    good: [line('青贮玉米 1 吨', getPicturePath('seedling', 'green'), 480, '吨', 3)],
  },
  {
    id: 6023,
    user_id: 103,
    order_address: 21,
    good: [line('豆粕 50 公斤', getPicturePath('beans', 'sand'), 205, '袋', 25)],
  },
])
const seen = ({ user_id, ...order }: Ordered): FeedOrder => {
  const { shopId, order_price } = findFee(order.id)!
  const { merchant_name } = findShopById(shopId) ?? {}
  return { ...order, merchant_name: { merchant_name }, order_price, deposit: order_price }
}
const unpaid = (user: number) => feedOrders.filter((one) => one.user_id === user && findFee(one.id)?.status === 1)

/** Feeding the cattle, and paying for their feed. */
export const feedingArea: Area = {
  cattel: {
    baseInfo: requireFarm((_fields, farm) => {
      const { merchant_name, merchant_img, merchant_sketch, user_id } = findShopById(farm)!
      const owner = findPersonById(user_id)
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
    touwei: requireFarm((fields, farm, me) => {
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
        create_at: formatTime(nowInSeconds()),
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
    touweiList: requireFarm(({ page }, farm) => ok(paginate(getFeedings(farm), page, 20))),

    getPayOrderList: requireLogin(({ page }, { me }) => ok(paginate(unpaid(me.id), page).map(seen))),
    changeAddress: requireLogin(({ address_id, order_id }, { me }) => {
      const order = unpaid(me.id).find(({ id }) => id === Number(order_id))
      if (!order) return refuse('订单已经付过了')
      const address = findAddress(me.id, address_id)
      if (!address) return refuse('没有找到地址')
      order.order_address = address.id
      return ok(null, '修改成功')
    }),
  },
}
