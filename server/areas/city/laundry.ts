/*
 * Lets customers browse items to be cleaned, fill a cart and book a pickup. The cart rows of all
 * customers share one list, with one row per customer and item. Rows hold only IDs and quantities,
 * and `carList` adds names, prices and pictures from the fixed item list. An order is made from
 * the items in the request, not from the cart, which is emptied afterwards.
 */
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { nextId, nowInSeconds, table } from '../../tables.ts'

/**
 * These IDs must match the second column of `laundryItems`, because `getGoodsFormCate` filters by
 * it.
 */
const categories = [
  { categoryId: 1, categoryName: '衣服', thumb: getPicturePath('coat', 'blue') },
  { categoryId: 2, categoryName: '鞋包', thumb: getPicturePath('running-shoe', 'amber') },
  { categoryId: 3, categoryName: '床品窗帘', thumb: getPicturePath('bed', 'violet') },
  { categoryId: 4, categoryName: '玩偶', thumb: getPicturePath('teddy-bear', 'pink') },
]

/** Items that customers can have cleaned: ID, category ID, name, price in yuan, picture and background colour. */
const laundryItems = (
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

/**
 * `sum` is the number of pieces and is at least 1, because `addCar` deletes a row when it reaches
 * 0.
 */
const cartRows = table('laundryCart', (): { user: number; clean_id: number; sum: number }[] => [])

/**
 * `time` is in seconds. `address` is only the ID of the customer's address, not a copy of it.
 */
interface LaundryOrder {
  id: number
  user: number
  time: number
  address: number
  goods: { clean_id: number; sum: number }[]
}
/** Laundry pickup orders. They have no price, because the courier sets the price when collecting the laundry. */
export const laundryOrders = table('laundryPickups', (): LaundryOrder[] => [])

function clearLaundryCart(userId: number) {
  // The filter creates a separate array, so removing rows from `cartRows` in the loop doesn't make
  // the loop skip any.
  const userRows = cartRows.filter((row) => row.user === userId)
  for (const row of userRows) cartRows.splice(cartRows.indexOf(row), 1)
}

/** Laundry service: a courier collects the laundry from the customer's home. */
export const laundryArea: Area = {
  clean: {
    getCleanCate: () => ok(categories),
    getGoodsFormCate({ category: categoryId }) {
      // Without a category, all items match.
      const matchingItems = laundryItems.filter((item) => !categoryId || item.category === Number(categoryId))
      return ok(matchingItems.map(({ category: _category, ...item }) => item))
    },
    carList: requireLogin((_fields, { me }) => {
      const userRows = cartRows.filter(({ user }) => user === me.id)
      // If an item is no longer in the list, `find` gives `undefined`, spreading it adds nothing,
      // and the entry contains only `sum`.
      return ok({
        list: userRows.map(({ clean_id, sum }) => ({
          ...laundryItems.find((item) => item.clean_id === clean_id),
          sum,
        })),
      })
    }),
    addCar: requireLogin(({ goodId, status }, { me }) => {
      const clean_id = Number(goodId)
      if (!laundryItems.some((item) => item.clean_id === clean_id)) return refuse('这件现在不洗了')
      const cartRow = cartRows.find((row) => row.user === me.id && row.clean_id === clean_id)

      // Despite its name, `addCar` removes one piece if `status` is 2.
      if (Number(status) === 2) {
        if (!cartRow) return refuse('购物车里没有这件')
        // With two pieces the row stays with 1; with one piece it reaches 0 and is deleted.
        cartRow.sum -= 1
        if (!cartRow.sum) cartRows.splice(cartRows.indexOf(cartRow), 1)
        return ok(null, '已减少一件')
      }

      if (cartRow) cartRow.sum += 1
      else cartRows.push({ user: me.id, clean_id, sum: 1 })
      return ok(null, '已加入一件')
    }),
    delCar: requireLogin((_fields, { me }) => {
      clearLaundryCart(me.id)
      return ok()
    }),
    createCleanOrder: requireLogin(({ goods, addressId }, { me }) => {
      const address = findAddress(me.id, addressId)
      // Without an address ID, the request is refused whatever `findAddress` returns.
      if (!addressId || !address) return refuse('请选择取件地址')
      if (!goods?.length) return refuse('购物车为空')
      // Only these two fields are kept, so anything else in the request isn't stored.
      const orderedItems = goods.map(({ clean_id, sum }) => ({ clean_id: Number(clean_id), sum: Number(sum) }))
      // One unknown item or invalid quantity rejects the whole order. A quantity that isn't a
      // number becomes NaN and fails the comparison.
      const canCleanAll = orderedItems.every(
        (ordered) => ordered.sum > 0 && laundryItems.some(({ clean_id }) => clean_id === ordered.clean_id),
      )
      if (!canCleanAll) return refuse('有一件现在不洗了')
      laundryOrders.push({
        id: nextId(),
        user: me.id,
        time: nowInSeconds(),
        address: address.id,
        goods: orderedItems,
      })
      // Runs only after the order is saved, so a refused request leaves the cart as it was.
      clearLaundryCart(me.id)
      return ok(null, '预约成功，等小哥上门')
    }),
  },
}
