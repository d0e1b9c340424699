import type { PointsExchange } from '../../../src/areas/offers/pointsMall/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { getPicturePath, type Tint } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'

const goods = (id: number, name: string, [drawing, tint]: [string, Tint], integral: number, inventory: number) => ({
  id,
  name,
  img: getPicturePath(drawing, tint),
  integral,
  inventory,
  details: `<p>${name}，用积分换，不用再付钱。</p><p><span>寄到家要三天，到人民路柜台当天就能拿。</span></p>`,
})

/** More than fit on one page. */
const shelf = table('pointsGoods', () => [
  goods(1, '桑溪新米 2 公斤', ['cooked-rice', 'red'], 800, 36),
  goods(2, '南坡土蜂蜜 250 克', ['honey-pot', 'amber'], 1200, 18),
  goods(3, '竹编小篮', ['basket', 'sand'], 1500, 4),
  goods(4, '茶油 500 毫升', ['olive', 'green'], 2200, 11),
  goods(5, '保温杯', ['teacup-without-handle', 'blue'], 1800, 0),
  goods(6, '雨伞', ['umbrella', 'violet'], 900, 25),
  goods(7, '手电筒', ['flashlight', 'amber'], 600, 40),
  goods(8, '毛巾两条', ['roll-of-paper', 'pink'], 500, 60),
  goods(9, '石磨面粉 2 公斤', ['bagel', 'sand'], 700, 22),
  goods(10, '土鸡蛋 10 枚', ['nest-with-eggs', 'amber'], 650, 30),
  goods(11, '干香菇 200 克', ['brown-mushroom', 'sand'], 950, 16),
  goods(12, '红灯笼一对', ['red-paper-lantern', 'red'], 1100, 20),
  goods(13, '活动扳手', ['wrench', 'blue'], 1300, 8),
  goods(14, '菜籽一包', ['seedling', 'green'], 200, 90),
  goods(15, '春联一套', ['red-envelope', 'red'], 300, 75),
  goods(16, '陶罐', ['amphora', 'sand'], 1600, 5),
  goods(17, '热水袋', ['fire', 'red'], 850, 14),
])

const balances = table('points', () => [
  { user_id: 101, points: 2680 },
  { user_id: 102, points: 12400 },
])
const balanceOf = (user_id: number) => balances.find((one) => one.user_id === user_id)

interface Exchange extends PointsExchange {
  id: number
  user_id: number
}
const exchange = (id: number, good: number, type: number, status: number, hours: number): Exchange => {
  const { name, img, integral } = shelf.find((one) => one.id === good)!
  return { id, user_id: 101, name, img, integral, type, status, create_time: formatHoursAgo(hours) }
}
/** The latest first. */
const exchanges = table('exchanges', () => [
  exchange(5, 7, 2, 1, 3),
  exchange(4, 1, 1, 1, 20),
  { ...exchange(3, 2, 1, 2, 50), express: '顺丰速运', express_number: 'SF1400700300' },
  { ...exchange(2, 8, 1, 3, 300), express: '邮政快递', express_number: '9880012345' },
  exchange(1, 15, 2, 3, 500),
])

/** Whoever stands at the counter where goods are fetched. */
const counterStaff = 104

export const pointsMallArea: Area = {
  Integral: {
    getIntegralGoods: requireLogin(({ keywords, page, number }, { me }) =>
      ok({
        integral: balanceOf(me.id)?.points ?? 0,
        IntegralGoods: paginate(
          shelf.filter((one) => one.inventory > 0 && one.name.includes(String(keywords ?? '').trim())),
          page,
          Number(number) || 15,
        ).map(({ inventory, details, ...row }) => row),
      }),
    ),
    goodsDetails({ id }) {
      const one = shelf.find((row) => row.id === Number(id))
      return one ? ok(one) : refuse('商品已下架')
    },
    doChange: requireLogin(({ id, type, address_id }, { me }) => {
      const one = shelf.find((row) => row.id === Number(id))
      const balance = balanceOf(me.id)
      if (!one) return refuse('商品已下架')
      if (Number(type) === 1 && !findAddress(me.id, address_id)) return refuse('请选择收货地址')
      if (one.inventory < 1) return refuse('已经兑完了')
      if (!balance || balance.points < one.integral) return refuse('积分不够')
      balance.points -= one.integral
      one.inventory -= 1
      const made = {
        ...exchange(nextId(exchanges), one.id, Number(type), 1, 0),
        create_time: formatTime(nowInSeconds()),
      }
      exchanges.unshift({ ...made, user_id: me.id })
      return ok(null, '兑换成功')
    }),
    changeGoodsList: requireLogin((_fields, { me }) => ok(exchanges.filter((one) => one.user_id === me.id))),
    ReceivingGoods: requireLogin(({ id }, { me }) => {
      const one = exchanges.find((row) => row.id === Number(id) && row.user_id === me.id)
      if (one?.type !== 1 || one.status !== 2) return refuse('还没有发货')
      one.status = 3
      return ok()
    }),
    orderDetails: requireLogin(({ id }, { me }) => {
      const one = exchanges.find((row) => row.id === Number(id))
      return one && [one.user_id, counterStaff].includes(me.id) ? ok(one) : refuse('没有找到这次兑换')
    }),
    sureOrder: requireLogin(({ id }, { me }) => {
      const one = exchanges.find((row) => row.id === Number(id))
      if (me.id !== counterStaff) return refuse('只有柜台的人能核销')
      if (one?.type !== 2 || one.status === 3) return refuse('这次兑换不能核销')
      one.status = 3
      return ok()
    }),
  },
}
