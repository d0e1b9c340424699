import { toYuan } from '../../../src/common/money.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, table } from '../../tables.ts'
import { findProductById, isOnSale } from '../../data/products.ts'
import { mallGoods } from '../../data/mall.ts'

/** One goods, in one variant, in a user's cart at one merchant; merchant 0 is the platform's mall. */
interface CartRow {
  id: number
  user_id: number
  merchant_message_id: number
  good_id: number
  norm_id: number
  good_num: number
  /** Who shared the goods with the user. */
  distribution_id: string | number
  /** Goods of the mall as the app wrote them. */
  data: string
}

/** Goods of the mall that 林小满 has put there, a member, as her app wrote them. */
function fromMall(id: number, third_id: number, num: number, at = 0): CartRow {
  const {
    type,
    title,
    image,
    cents,
    stock,
    lv_discount: percent,
    options,
  } = mallGoods.find((one) => one.third_id === third_id)!
  const option = options[at]
  const price = option?.cents ?? cents
  const line = {
    sku: option?.id ?? '',
    num,
    cover: option?.image || image,
    sku_name: option?.spec_value_names ?? title,
    title,
    max: option?.stock ?? stock,
    price: toYuan(price),
    goods_id: third_id,
    type,
    transport: '',
    merchant_id: null,
    ...(percent < 100 && { member_price: toYuan((price * (100 - percent)) / 100), member_discount: percent }),
  }
  return {
    id,
    user_id: 101,
    merchant_message_id: 0,
    good_id: 0,
    norm_id: 0,
    good_num: 1,
    distribution_id: '',
    data: JSON.stringify(line),
  }
}

export const cart = table('cart', (): CartRow[] => [
  {
    id: 1,
    user_id: 101,
    merchant_message_id: 11,
    good_id: 2103,
    norm_id: 0,
    good_num: 1,
    distribution_id: '',
    data: '',
  },
  {
    id: 2,
    user_id: 108,
    merchant_message_id: 14,
    good_id: 2401,
    norm_id: 0,
    good_num: 2,
    distribution_id: '',
    data: '',
  },
  {
    id: 3,
    user_id: 108,
    merchant_message_id: 14,
    good_id: 2402,
    norm_id: 0,
    good_num: 1,
    distribution_id: '',
    data: '',
  },
  fromMall(4, 885017, 1),
  fromMall(5, 885013, 2),
  fromMall(6, 885012, 1),
])

export const cartArea: Area = {
  user: {
    getShopCartList: requireLogin(({ merchant_message_id }, { me }) => {
      const own = cart.filter(
        (row) => row.user_id === me.id && row.merchant_message_id === Number(merchant_message_id ?? 0),
      )
      return ok(
        own.map((row) => ({
          ...row,
          norm: findProductById(row.good_id)?.goodNorm.find(({ id }) => id === row.norm_id) ?? null,
        })),
      )
    }),
    // The mall's cart fills by another method of this path, which sends the goods as `data`.
    AddShopCar: requireLogin((fields: Fields, { me }) => {
      const merchant_message_id = Number(fields.merchant_message_id) || 0
      const good_id = Number(fields.good_id) || 0
      const norm_id = Number(fields.norm_id) || 0
      const goods = findProductById(good_id)
      if (merchant_message_id && !(goods && isOnSale(goods))) return refuse('商品已下架')
      if (merchant_message_id && goods!.goodNorm.length && !goods!.goodNorm.some(({ id }) => id === norm_id)) {
        return refuse('请选择规格')
      }
      let row = cart.find(
        (one) =>
          one.user_id === me.id &&
          (fields.id
            ? one.id === Number(fields.id)
            : Boolean(good_id) && one.good_id === good_id && one.norm_id === norm_id),
      )
      const typed = fields.change_shop_num
      const num = typed || typed === 0 ? Number(typed) : (row?.good_num ?? 0) + (Number(fields.good_num) || 1)
      if (!Number.isInteger(num) || num < 1) return refuse('数量不对')
      if (!row) {
        row = {
          id: nextId(cart),
          user_id: me.id,
          merchant_message_id,
          good_id,
          norm_id,
          good_num: 0,
          distribution_id: fields.distribution_id ?? '',
          data: fields.data ? JSON.stringify(fields.data) : '',
        }
        cart.push(row)
      }
      row.good_num = num
      return ok({ id: row.id, good_num: row.good_num })
    }),
    DelShopCar: requireLogin(({ id, del }, { me }) => {
      const at = cart.findIndex((row) => row.id === Number(id) && row.user_id === me.id)
      if (at < 0) return refuse('购物车里没有这件商品')
      cart[at]!.good_num -= 1
      if (Number(del) === 1 || cart[at]!.good_num < 1) cart.splice(at, 1)
      return ok()
    }),
  },
}
