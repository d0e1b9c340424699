import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'

const categories = [
  { categoryId: 1, categoryName: '衣服', thumb: getPicturePath('coat', 'blue') },
  { categoryId: 2, categoryName: '鞋包', thumb: getPicturePath('running-shoe', 'amber') },
  { categoryId: 3, categoryName: '床品窗帘', thumb: getPicturePath('bed', 'violet') },
  { categoryId: 4, categoryName: '玩偶', thumb: getPicturePath('teddy-bear', 'pink') },
]

const garments = (
  [
    [101, 1, '羽绒服', 45, 'coat', 'blue'],
    [102, 1, '衬衫', 9.9, 't-shirt', 'teal'],
    [103, 1, '牛仔裤', 15, 'jeans', 'blue'],
    [104, 1, '连衣裙', 25, 'dress', 'pink'],
    [105, 1, '围巾', 12, 'scarf', 'red'],
    [106, 1, '白大褂', 18.5, 'lab-coat', 'teal'],
    [201, 2, '运动鞋', 22, 'running-shoe', 'amber'],
    [202, 2, '高跟鞋', 28, 'high-heeled-shoe', 'red'],
    [203, 2, '手提包', 58, 'handbag', 'sand'],
    [301, 3, '四件套', 39, 'bed', 'violet'],
    [302, 3, '窗帘一幅', 30, 'window', 'teal'],
    [401, 4, '毛绒玩具', 16, 'teddy-bear', 'pink'],
  ] as const
).map(([clean_id, category, name, sell_price, drawing, tint]) => ({
  clean_id,
  category,
  name,
  sell_price,
  thumb: getPicturePath(drawing, tint),
  image: getPicturePath(drawing, tint),
}))

const cart = table('laundryCart', (): { user: number; clean_id: number; sum: number }[] => [])

/** What is to be fetched; the price is settled at the door. */
export const pickups = table(
  'laundryPickups',
  (): { id: number; user: number; time: number; address: number; goods: { clean_id: number; sum: number }[] }[] => [],
)

const empty = (user: number) => {
  for (const row of cart.filter((one) => one.user === user)) cart.splice(cart.indexOf(row), 1)
}

/** Laundry that is fetched from home. */
export const laundryArea: Area = {
  clean: {
    getCleanCate: () => ok(categories),
    getGoodsFormCate: ({ category }) =>
      ok(
        garments
          .filter((one) => !category || one.category === Number(category))
          .map(({ category: _category, ...garment }) => garment),
      ),
    carList: requireLogin((_fields, { me }) =>
      ok({
        list: cart
          .filter(({ user }) => user === me.id)
          .map(({ clean_id, sum }) => ({ ...garments.find((one) => one.clean_id === clean_id), sum })),
      }),
    ),
    addCar: requireLogin(({ goodId, status }, { me }) => {
      const clean_id = Number(goodId)
      if (!garments.some((one) => one.clean_id === clean_id)) return refuse('这件现在不洗了')
      const row = cart.find((one) => one.user === me.id && one.clean_id === clean_id)
      if (Number(status) === 2) {
        if (!row) return refuse('购物车里没有这件')
        row.sum -= 1
        if (!row.sum) cart.splice(cart.indexOf(row), 1)
        return ok(null, '已减少一件')
      }
      if (row) row.sum += 1
      else cart.push({ user: me.id, clean_id, sum: 1 })
      return ok(null, '已加入一件')
    }),
    delCar: requireLogin((_fields, { me }) => {
      empty(me.id)
      return ok()
    }),
    createCleanOrder: requireLogin(({ goods, addressId }, { me }) => {
      const address = findAddress(me.id, addressId)
      if (!addressId || !address) return refuse('请选择取件地址')
      if (!goods?.length) return refuse('购物车为空')
      const bag = goods.map(({ clean_id, sum }) => ({ clean_id: Number(clean_id), sum: Number(sum) }))
      const washable = bag.every((one) => garments.some(({ clean_id }) => clean_id === one.clean_id) && one.sum > 0)
      if (!washable) return refuse('有一件现在不洗了')
      pickups.push({ id: nextId(pickups), user: me.id, time: nowInSeconds(), address: address.id, goods: bag })
      empty(me.id)
      return ok(null, '预约成功，等小哥上门')
    }),
  },
}
