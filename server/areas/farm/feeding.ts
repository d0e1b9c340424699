import type { FeedOrder } from '../../../src/areas/farm/feeding/records.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { sampleFarmId } from '../../data/farm.ts'
import { farmAdmins, findManagedFarmId } from '../../data/farmPeople.ts'
import { countPennedAnimals, feedings, getFeedings } from '../../data/feedings.ts'
import { findUnexpiredFee } from '../../data/fees.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { stalls } from '../../data/stalls.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { requireFarm } from '../../requireFarm.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { getOpenVetCases } from './vet.ts'

/** Feed in stock on each farm, in jin (500 g): concentrate (`siliao`), hay (`gancao`) and silage (`qingzhu`). */
const feedStocks = table('feedStocks', () => [{ farm: sampleFarmId, siliao: 3260, gancao: 5400, qingzhu: 8150 }])

/** Returns a farm's feed stock. Creates an empty one for a new farm. */
function getOrCreateFeedStock(farmId: number) {
  const existingStock = feedStocks.find(({ farm }) => farm === farmId)
  if (existingStock) return existingStock
  const newStock = { farm: farmId, siliao: 0, gancao: 0, qingzhu: 0 }
  feedStocks.push(newStock)
  return newStock
}
const feedNames = { siliao: '精料', gancao: '干草', qingzhu: '青储' } as const
const feedTypes = Object.keys(feedNames) as (keyof typeof feedNames)[]

/** Adds the cattle feed in an order to the stock of the buyer's farm. Ignores all other products. */
export function addFeedToStock(buyer: Person, boughtProducts: FeedOrder['good']) {
  const farmId = findManagedFarmId(buyer)
  if (!farmId) return
  const productsOnSale = stalls.flatMap(({ products }) => products)
  for (const { good_name, order_num: quantity } of boughtProducts ?? []) {
    const product = productsOnSale.find(([name]) => name === good_name)
    // Only cattle feed has item 5, which contains the type and the amount of feed in one unit.
    const feedPerUnit = product?.[5]
    if (!feedPerUnit) continue
    const [feedType, amountPerUnit] = feedPerUnit
    getOrCreateFeedStock(farmId)[feedType] += amountPerUnit * Number(quantity)
  }
}

/** A cattle feed order. The fee that the buyer owes for the order has the same ID. */
interface StoredFeedOrder extends FeedOrder {
  id: number
  user_id: number
}
export const feedOrders = table('feedOrders', (): StoredFeedOrder[] => [
  {
    id: 6021,
    user_id: 103,
    order_address: 21,
    good: [
      {
        good_name: '玉米粉 50 公斤',
        good_img_thumbnail: getPicturePath('ear-of-corn', 'amber'),
        good_price: '132.00',
        good_price_unit: '袋',
        order_num: 6,
      },
      {
        good_name: '育肥精料 40 公斤',
        good_img_thumbnail: getPicturePath('package', 'sand'),
        good_price: '148.00',
        good_price_unit: '袋',
        order_num: 4,
      },
    ],
  },
  {
    id: 6022,
    user_id: 103,
    order_address: 22,
    good: [
      {
        good_name: '青贮玉米 1 吨',
        good_img_thumbnail: getPicturePath('seedling', 'green'),
        good_price: '480.00',
        good_price_unit: '吨',
        order_num: 3,
      },
    ],
  },
  {
    id: 6023,
    user_id: 103,
    order_address: 21,
    good: [
      {
        good_name: '豆粕 50 公斤',
        good_img_thumbnail: getPicturePath('beans', 'sand'),
        good_price: '205.00',
        good_price_unit: '袋',
        order_num: 25,
      },
    ],
  },
])

/** Converts a stored order to the app's format. The shop's name and the amount due come from the order's fee. */
function toFeedOrder({ user_id, ...order }: StoredFeedOrder): FeedOrder {
  const { shopId, order_price: amountDue } = findUnexpiredFee(order.id)!
  const { merchant_name } = findShopById(shopId) ?? {}
  return {
    ...order,
    // The app expects the shop's name in a nested object.
    merchant_name: { merchant_name },
    // The amount is the same for payment in the app (`order_price`) and by bank transfer (`deposit`).
    order_price: amountDue,
    deposit: amountDue,
  }
}
const unpaidFeeStatus = 1
const getUnpaidFeedOrders = (userId: number) =>
  feedOrders.filter(({ id, user_id }) => user_id === userId && findUnexpiredFee(id)?.status === unpaidFeeStatus)

/** API methods for feeding cattle, and for unpaid feed orders. */
export const feedingArea: Area = {
  cattel: {
    baseInfo: requireFarm((_params, farmId) => {
      const { merchant_name, merchant_img, merchant_sketch, user_id } = findShopById(farmId)!
      const owner = findPersonById(user_id)
      const admin = farmAdmins.find(({ farm }) => farm === farmId)
      const { siliao, gancao, qingzhu } = getOrCreateFeedStock(farmId)
      const animalCount = countPennedAnimals(farmId)
      const sickAnimalCount = getOpenVetCases(farmId).length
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
      const stock = getOrCreateFeedStock(farmId)
      const missingFeed = usedFeed.find(({ type, amount }) => amount > stock[type])
      if (missingFeed) return refuse(`${feedNames[missingFeed.type]}余量不够`)
      for (const { type, amount } of usedFeed) stock[type] -= amount
      const getTextParam = (name: keyof typeof params) => String(params[name] ?? '')
      feedings.push({
        id: nextId(),
        farm: farmId,
        create_at: formatTime(nowInSeconds()),
        niu_num: countPennedAnimals(farmId),
        caozuoyuan: me.record.user_nickname,
        siliao: getTextParam('siliao'),
        gancao: getTextParam('gancao'),
        qingzhu: getTextParam('qingzhu'),
        descc: getTextParam('descc'),
        address: getTextParam('address'),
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
