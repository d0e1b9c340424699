/*
 * Runs a shop where users pay with points instead of money. `doChange` takes points and stock and
 * adds a purchase, which then waits for delivery or for collection at the counter. A shipped
 * purchase is completed by its buyer through `ReceivingGoods`, and a pickup purchase by the
 * counter employee through `sureOrder`. Products, balances and purchases are shared tables, and
 * the finders return their live rows, so a handler saves a change by assigning to the row it
 * found.
 */
import type { PointsExchange } from '../../../src/areas/offers/pointsMall/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { getPicturePath, type Tint } from '../../pictures/paths.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/** Creates a sample product that users pay for with points. */
const createSamplePointsProduct = (
  id: number,
  name: string,
  [drawing, tint]: [string, Tint],
  priceInPoints: number,
  stock: number,
) => ({
  id,
  name,
  img: getPicturePath(drawing, tint),
  integral: priceInPoints,
  inventory: stock,
  details: `<p>${name}，用积分换，不用再付钱。</p><p><span>寄到家要三天，到人民路柜台当天就能拿。</span></p>`,
})

/** Products that users pay for with points. There are enough samples to fill more than one page in the app. */
const products = table('pointsGoods', () => [
  createSamplePointsProduct(1, '桑溪新米 2 公斤', ['cooked-rice', 'red'], 800, 36),
  createSamplePointsProduct(2, '南坡土蜂蜜 250 克', ['honey-pot', 'amber'], 1200, 18),
  createSamplePointsProduct(3, '竹编小篮', ['basket', 'sand'], 1500, 4),
  createSamplePointsProduct(4, '茶油 500 毫升', ['olive', 'green'], 2200, 11),
  createSamplePointsProduct(5, '保温杯', ['teacup-without-handle', 'blue'], 1800, 0),
  createSamplePointsProduct(6, '雨伞', ['umbrella', 'violet'], 900, 25),
  createSamplePointsProduct(7, '手电筒', ['flashlight', 'amber'], 600, 40),
  createSamplePointsProduct(8, '毛巾两条', ['roll-of-paper', 'pink'], 500, 60),
  createSamplePointsProduct(9, '石磨面粉 2 公斤', ['bagel', 'sand'], 700, 22),
  createSamplePointsProduct(10, '土鸡蛋 10 枚', ['nest-with-eggs', 'amber'], 650, 30),
  createSamplePointsProduct(11, '干香菇 200 克', ['brown-mushroom', 'sand'], 950, 16),
  createSamplePointsProduct(12, '红灯笼一对', ['red-paper-lantern', 'red'], 1100, 20),
  createSamplePointsProduct(13, '活动扳手', ['wrench', 'blue'], 1300, 8),
  createSamplePointsProduct(14, '菜籽一包', ['seedling', 'green'], 200, 90),
  createSamplePointsProduct(15, '春联一套', ['red-envelope', 'red'], 300, 75),
  createSamplePointsProduct(16, '陶罐', ['amphora', 'sand'], 1600, 5),
  createSamplePointsProduct(17, '热水袋', ['fire', 'red'], 850, 14),
])

/**
 * Converts the id because requests may send it as text. A missing or malformed id becomes `NaN`,
 * which equals no product id.
 */
export const findPointsProduct = (id: unknown) => products.find((product) => product.id === Number(id))

/**
 * A user without a row here has no points: the product list shows 0, and `doChange` refuses to
 * sell.
 */
const pointBalances = table('points', () => [
  { user_id: 101, points: 2680 },
  { user_id: 102, points: 12400 },
])
const findPointsBalance = (userId: number) => pointBalances.find((balance) => balance.user_id === userId)

/**
 * Adds the key and the buyer to the record that the app knows. Handlers compare `user_id` with the
 * caller to decide who may see or confirm a purchase.
 */
interface StoredPurchase extends PointsExchange {
  id: number
  user_id: number
}
const sampleUserId = 101
const deliveryType = { shipping: 1, pickup: 2 }
/**
 * Purchases that are shipped go through all three states. Those for pickup go straight from
 * `waiting` to `received`.
 */
const purchaseStatus = { waiting: 1, shipped: 2, received: 3 }

/** Creates a sample purchase in the points mall. `type` is a `deliveryType`, and `status` is a `purchaseStatus`. */
function createSamplePointsPurchase(
  id: number,
  productId: number,
  type: number,
  status: number,
  ageInHours: number,
): StoredPurchase {
  // The purchase copies the product's name, picture and price. `productId` must be the id of a
  // sample product.
  const { name, img, integral } = findPointsProduct(productId)!
  return { id, user_id: sampleUserId, name, img, integral, type, status, create_time: formatHoursAgo(ageInHours) }
}
/** Products that users have bought with points, newest first. */
export const purchases = table('exchanges', () => {
  // Only the purchases that have left the warehouse carry a courier and a tracking number.
  const { shipping, pickup } = deliveryType
  const { waiting, shipped, received } = purchaseStatus
  return [
    createSamplePointsPurchase(5, 7, pickup, waiting, 3),
    createSamplePointsPurchase(4, 1, shipping, waiting, 20),
    { ...createSamplePointsPurchase(3, 2, shipping, shipped, 50), express: '顺丰速运', express_number: 'SF1400700300' },
    { ...createSamplePointsPurchase(2, 8, shipping, received, 300), express: '邮政快递', express_number: '9880012345' },
    createSamplePointsPurchase(1, 15, pickup, received, 500),
  ]
})

/** Id of the employee who hands out products at the pickup counter. */
const counterEmployeeId = 104

/**
 * Searches the purchases of all users, so each caller must check for itself who is asking.
 */
const findPointsPurchase = (id: unknown) => purchases.find((purchase) => purchase.id === Number(id))

/**
 * The product list leaves out sold-out products, and drops `inventory` and `details` from each
 * row. Without a usable `number`, a page holds 15 products.
 */
export const pointsMallArea: Area = {
  Integral: {
    getIntegralGoods: requireLogin(({ keywords, page, number }, { me }) =>
      ok({
        integral: findPointsBalance(me.id)?.points ?? 0,
        IntegralGoods: paginate(
          products.filter(({ inventory, name }) => inventory > 0 && name.includes(String(keywords ?? '').trim())),
          page,
          Number(number) || 15,
        ).map(({ inventory, details, ...row }) => row),
      }),
    ),
    // Also returns a sold-out product, with an `inventory` of 0, though the list hides it.
    goodsDetails({ id }) {
      const product = findPointsProduct(id)
      return product ? ok(product) : refuse('商品已下架')
    },
    doChange: requireLogin(({ id, type, address_id }, { me }) => {
      const product = findPointsProduct(id)
      const balance = findPointsBalance(me.id)
      if (!product) return refuse('商品已下架')
      // Pickup needs no address, so `address_id` is checked for shipping alone, and it must be one
      // of the caller's own addresses.
      const needsAddress = Number(type) === deliveryType.shipping
      if (needsAddress && !findAddress(me.id, address_id)) return refuse('请选择收货地址')
      if (product.inventory < 1) return refuse('已经兑完了')
      if (!balance || balance.points < product.integral) return refuse('积分不够')
      // Nothing is awaited between the checks above and these two changes, so no other request can
      // take the last item or the points in between. For example, a user with 2680 points who buys
      // tea oil for 2200 keeps 480, and its stock falls from 11 to 10.
      balance.points -= product.integral
      product.inventory -= 1
      const { name, img, integral } = product
      // Added at the front, because the list is kept newest first and `changeGoodsList` does not
      // sort it.
      purchases.unshift({
        id: nextId(),
        user_id: me.id,
        name,
        img,
        integral,
        type: Number(type),
        status: purchaseStatus.waiting,
        create_time: formatTime(nowInSeconds()),
      })
      return ok(null, '兑换成功')
    }),
    changeGoodsList: requireLogin((_fields, { me }) => ok(purchases.filter((purchase) => purchase.user_id === me.id))),
    ReceivingGoods: requireLogin(({ id }, { me }) => {
      const purchase = findPointsPurchase(id)
      // Receipt can be confirmed once: afterwards the status is `received`, and this is false.
      const isOnTheWay = purchase?.type === deliveryType.shipping && purchase.status === purchaseStatus.shipped
      if (purchase?.user_id !== me.id || !isOnTheWay) return refuse('还没有发货')
      purchase.status = purchaseStatus.received
      return ok()
    }),
    orderDetails: requireLogin(({ id }, { me }) => {
      const purchase = findPointsPurchase(id)
      // The counter employee may open anyone's purchase, to check it before handing out the
      // product. Other users get the same answer as for an unknown id.
      const canSeePurchase = purchase && [purchase.user_id, counterEmployeeId].includes(me.id)
      return canSeePurchase ? ok(purchase) : refuse('没有找到兑换记录')
    }),
    sureOrder: requireLogin(({ id }, { me }) => {
      const purchase = findPointsPurchase(id)
      if (me.id !== counterEmployeeId) return refuse('只有柜台的人能核销')
      // Refuses purchases that are shipped, and pickups already handed out, so a product cannot be
      // collected twice.
      const isWaitingForPickup = purchase?.type === deliveryType.pickup && purchase.status !== purchaseStatus.received
      if (!isWaitingForPickup) return refuse('这次兑换不能核销')
      purchase.status = purchaseStatus.received
      return ok()
    }),
  },
}
