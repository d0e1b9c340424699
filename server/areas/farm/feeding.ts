import type { FeedOrder } from '../../../src/areas/farm/feeding/records.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'
import { sampleFarmId } from '../../data/farm.ts'
import { countPennedAnimals, feedings, getFeedings } from '../../data/feedings.ts'
import { farmAdmins, findFarmId } from '../../data/farmPeople.ts'
import { findFee } from '../../data/fees.ts'
import { stalls } from '../../data/stalls.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { getOpenCases } from './vet.ts'

/** The feed that farms have in stock, in jin (500 g): concentrate, hay and silage. */
const feedStocks = table('feedStocks', () => [{ farm: sampleFarmId, siliao: 3260, gancao: 5400, qingzhu: 8150 }])

/** Returns the feed in stock of a farm. Creates an empty stock for a new farm. */
function getFeedStock(farmId: number) {
  const existingStock = feedStocks.find(({ farm }) => farm === farmId)
  if (existingStock) return existingStock
  const newStock = { farm: farmId, siliao: 0, gancao: 0, qingzhu: 0 }
  feedStocks.push(newStock)
  return newStock
}
const feedNames = { siliao: '精料', gancao: '干草', qingzhu: '青储' } as const
const feedTypes = Object.keys(feedNames) as (keyof typeof feedNames)[]

/** Adds bought cattle feed to the stock of the buyer's farm. Ignores all other products. */
export function addFeedToStock(buyer: Person, boughtProducts: FeedOrder['good']) {
  const farmId = findFarmId(buyer)
  if (!farmId) return
  const productsOnSale = stalls.flatMap(({ products }) => products)
  for (const { good_name, order_num: quantity } of boughtProducts ?? []) {
    const product = productsOnSale.find(([name]) => name === good_name)
    // The last entry of a product says how much feed one unit contains.
    const feed = product?.[5]
    if (!feed) continue
    const [feedType, amountPerUnit] = feed
    getFeedStock(farmId)[feedType] += amountPerUnit * Number(quantity)
  }
}

/** A feed order. Its ID is also the ID of the fee that the buyer has to pay. */
interface StoredFeedOrder extends FeedOrder {
  id: number
  user_id: number
}
const createOrderLine = (name: string, picture: string, price: number, unit: string, quantity: number) => ({
  good_name: name,
  good_img_thumbnail: picture,
  good_price: price.toFixed(2),
  good_price_unit: unit,
  order_num: quantity,
})
export const feedOrders = table('feedOrders', (): StoredFeedOrder[] => [
  {
    id: 6021,
    user_id: 103,
    order_address: 21,
    good: [
      createOrderLine('玉米粉 50 公斤', getPicturePath('ear-of-corn', 'amber'), 132, '袋', 6),
      createOrderLine('育肥精料 40 公斤', getPicturePath('package', 'sand'), 148, '袋', 4),
    ],
  },
  {
    id: 6022,
    user_id: 103,
    order_address: 22,
    good: [createOrderLine('青贮玉米 1 吨', getPicturePath('seedling', 'green'), 480, '吨', 3)],
  },
  {
    id: 6023,
    user_id: 103,
    order_address: 21,
    good: [createOrderLine('豆粕 50 公斤', getPicturePath('beans', 'sand'), 205, '袋', 25)],
  },
])

/** Adds the name of the shop and the amount due. Both come from the fee that belongs to the order. */
function toFeedOrder({ user_id, ...order }: StoredFeedOrder): FeedOrder {
  const { shopId, order_price } = findFee(order.id)!
  const { merchant_name } = findShopById(shopId) ?? {}
  return { ...order, merchant_name: { merchant_name }, order_price, deposit: order_price }
}
const unpaidFeeStatus = 1
const getUnpaidFeedOrders = (userId: number) =>
  feedOrders.filter(({ id, user_id }) => user_id === userId && findFee(id)?.status === unpaidFeeStatus)

/** Feeding cattle, and paying for their feed. */
export const feedingArea: Area = {
  cattel: {
    baseInfo: requireFarm((_params, farmId) => {
      const { merchant_name, merchant_img, merchant_sketch, user_id } = findShopById(farmId)!
      const owner = findPersonById(user_id)
      const admin = farmAdmins.find(({ farm }) => farm === farmId)
      const { siliao, gancao, qingzhu } = getFeedStock(farmId)
      const animalCount = countPennedAnimals(farmId)
      const sickAnimalCount = getOpenCases(farmId).length
      return ok({
        guanliyuan: admin?.boss_name ?? owner?.record.user_nickname,
        guanliyuan_phone: admin?.phone ?? owner?.mobile,
        merchant_name,
        merchant_img,
        merchant_sketch,
        siliao,
        gancao,
        qingzhu,
        niuAll: animalCount,
        niuNoHealth: sickAnimalCount,
        niuHealth: animalCount - sickAnimalCount,
      })
    }),
    touwei: requireFarm((params, farmId, me) => {
      const usedFeed = feedTypes.map((type) => ({ type, amount: Number(params[type] || 0) }))
      if (!usedFeed.every(({ amount }) => amount >= 0)) return refuse('请输入正确的斤数')
      if (Number(params.siliao || 0) < 1) return refuse('饲料斤数不低于1斤')
      const stock = getFeedStock(farmId)
      const missingFeed = usedFeed.find(({ type, amount }) => amount > stock[type])
      if (missingFeed) return refuse(`${feedNames[missingFeed.type]}余量不够`)
      for (const { type, amount } of usedFeed) stock[type] -= amount
      const getText = (name: keyof typeof params) => String(params[name] ?? '')
      feedings.push({
        id: nextId(feedings),
        farm: farmId,
        create_at: formatTime(nowInSeconds()),
        niu_num: countPennedAnimals(farmId),
        caozuoyuan: me.record.user_nickname,
        siliao: getText('siliao'),
        gancao: getText('gancao'),
        qingzhu: getText('qingzhu'),
        descc: getText('descc'),
        address: getText('address'),
      })
      return ok(null, '喂食成功')
    }),
    touweiList: requireFarm(({ page }, farmId) => ok(paginate(getFeedings(farmId), page, 20))),

    getPayOrderList: requireLogin(({ page }, { me }) => {
      const unpaidOrders = getUnpaidFeedOrders(me.id)
      return ok(paginate(unpaidOrders, page).map(toFeedOrder))
    }),
    changeAddress: requireLogin(({ address_id, order_id }, { me }) => {
      const order = getUnpaidFeedOrders(me.id).find(({ id }) => id === Number(order_id))
      if (!order) return refuse('订单已经付过了')
      const address = findAddress(me.id, address_id)
      if (!address) return refuse('没有找到地址')
      order.order_address = address.id
      return ok(null, '修改成功')
    }),
  },
}
