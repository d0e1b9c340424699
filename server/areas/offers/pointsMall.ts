import type { PointsExchange } from '../../../src/areas/offers/pointsMall/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { getPicturePath, type Tint } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'

const createPointsProduct = (
  id: number,
  name: string,
  [drawing, tint]: [string, Tint],
  integral: number,
  inventory: number,
) => ({
  id,
  name,
  img: getPicturePath(drawing, tint),
  integral,
  inventory,
  details: `<p>${name}，用积分换，不用再付钱。</p><p><span>寄到家要三天，到人民路柜台当天就能拿。</span></p>`,
})

/** Products that users can get for points. There are enough of them for the app to load a second page. */
const products = table('pointsGoods', () => [
  createPointsProduct(1, '桑溪新米 2 公斤', ['cooked-rice', 'red'], 800, 36),
  createPointsProduct(2, '南坡土蜂蜜 250 克', ['honey-pot', 'amber'], 1200, 18),
  createPointsProduct(3, '竹编小篮', ['basket', 'sand'], 1500, 4),
  createPointsProduct(4, '茶油 500 毫升', ['olive', 'green'], 2200, 11),
  createPointsProduct(5, '保温杯', ['teacup-without-handle', 'blue'], 1800, 0),
  createPointsProduct(6, '雨伞', ['umbrella', 'violet'], 900, 25),
  createPointsProduct(7, '手电筒', ['flashlight', 'amber'], 600, 40),
  createPointsProduct(8, '毛巾两条', ['roll-of-paper', 'pink'], 500, 60),
  createPointsProduct(9, '石磨面粉 2 公斤', ['bagel', 'sand'], 700, 22),
  createPointsProduct(10, '土鸡蛋 10 枚', ['nest-with-eggs', 'amber'], 650, 30),
  createPointsProduct(11, '干香菇 200 克', ['brown-mushroom', 'sand'], 950, 16),
  createPointsProduct(12, '红灯笼一对', ['red-paper-lantern', 'red'], 1100, 20),
  createPointsProduct(13, '活动扳手', ['wrench', 'blue'], 1300, 8),
  createPointsProduct(14, '菜籽一包', ['seedling', 'green'], 200, 90),
  createPointsProduct(15, '春联一套', ['red-envelope', 'red'], 300, 75),
  createPointsProduct(16, '陶罐', ['amphora', 'sand'], 1600, 5),
  createPointsProduct(17, '热水袋', ['fire', 'red'], 850, 14),
])

const findPointsProduct = (id: unknown) => products.find((product) => product.id === Number(id))

const pointBalances = table('points', () => [
  { user_id: 101, points: 2680 },
  { user_id: 102, points: 12400 },
])
const findPointBalance = (userId: number) => pointBalances.find((balance) => balance.user_id === userId)

interface Exchange extends PointsExchange {
  id: number
  user_id: number
}
const createSampleExchange = (id: number, productId: number, type: number, status: number, hours: number): Exchange => {
  const { name, img, integral } = findPointsProduct(productId)!
  return { id, user_id: 101, name, img, integral, type, status, create_time: formatHoursAgo(hours) }
}
/** Products that users have exchanged for points, starting with the latest exchange. */
const exchanges = table('exchanges', () => [
  createSampleExchange(5, 7, 2, 1, 3),
  createSampleExchange(4, 1, 1, 1, 20),
  { ...createSampleExchange(3, 2, 1, 2, 50), express: '顺丰速运', express_number: 'SF1400700300' },
  { ...createSampleExchange(2, 8, 1, 3, 300), express: '邮政快递', express_number: '9880012345' },
  createSampleExchange(1, 15, 2, 3, 500),
])

/** Id of the employee who hands out products at the pickup counter. */
const counterEmployeeId = 104

const findPointsExchange = (id: unknown) => exchanges.find((exchange) => exchange.id === Number(id))

export const pointsMallArea: Area = {
  Integral: {
    getIntegralGoods: requireLogin(({ keywords, page, number }, { me }) =>
      ok({
        integral: findPointBalance(me.id)?.points ?? 0,
        IntegralGoods: paginate(
          products.filter(({ inventory, name }) => inventory > 0 && name.includes(String(keywords ?? '').trim())),
          page,
          Number(number) || 15,
        ).map(({ inventory, details, ...row }) => row),
      }),
    ),
    goodsDetails({ id }) {
      const product = findPointsProduct(id)
      return product ? ok(product) : refuse('商品已下架')
    },
    doChange: requireLogin(({ id, type, address_id }, { me }) => {
      const product = findPointsProduct(id)
      const balance = findPointBalance(me.id)
      if (!product) return refuse('商品已下架')
      const isShipped = Number(type) === 1
      if (isShipped && !findAddress(me.id, address_id)) return refuse('请选择收货地址')
      if (product.inventory < 1) return refuse('已经兑完了')
      if (!balance || balance.points < product.integral) return refuse('积分不够')
      balance.points -= product.integral
      product.inventory -= 1
      const { name, img, integral } = product
      exchanges.unshift({
        id: nextId(exchanges),
        user_id: me.id,
        name,
        img,
        integral,
        type: Number(type),
        status: 1,
        create_time: formatTime(nowInSeconds()),
      })
      return ok(null, '兑换成功')
    }),
    changeGoodsList: requireLogin((_fields, { me }) => ok(exchanges.filter((exchange) => exchange.user_id === me.id))),
    ReceivingGoods: requireLogin(({ id }, { me }) => {
      const exchange = findPointsExchange(id)
      const canConfirm = exchange?.user_id === me.id && exchange.type === 1 && exchange.status === 2
      if (!canConfirm) return refuse('还没有发货')
      exchange.status = 3
      return ok()
    }),
    orderDetails: requireLogin(({ id }, { me }) => {
      const exchange = findPointsExchange(id)
      const canSeeExchange = exchange && [exchange.user_id, counterEmployeeId].includes(me.id)
      return canSeeExchange ? ok(exchange) : refuse('没有找到这次兑换')
    }),
    sureOrder: requireLogin(({ id }, { me }) => {
      const exchange = findPointsExchange(id)
      if (me.id !== counterEmployeeId) return refuse('只有柜台的人能核销')
      if (exchange?.type !== 2 || exchange.status === 3) return refuse('这次兑换不能核销')
      exchange.status = 3
      return ok()
    }),
  },
}
