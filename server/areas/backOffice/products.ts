import { ok, refuse, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { storeDataUrl } from '../../files.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { formatTime } from '../../../src/common/time.ts'
import {
  products,
  createProduct,
  getReviewStatus,
  reviews,
  shopCategories,
  addCategoriesToProduct,
  type Product,
} from '../../data/products.ts'
import type { Shop } from '../../data/shops.ts'

/** For how many seconds the operator looks at what is new. */
const reviewTakes = 8

const brands = ['桑溪', '石桥', '南坡', '老槐树']

const numbers = [
  'good_price',
  'activity_price',
  'kill_price',
  'advance_price',
  'start_time',
  'end_time',
  'share_scale',
  'goods_type',
  'classify_one',
  'classify_two',
  'classify_id',
  'brand',
  'is_goods',
  'is_share',
  'specs_status',
  'good_shelves_status',
  'sort',
  'jingxuan_sort',
]
const texts = [
  'good_name',
  'good_price_unit',
  'good_introduce',
  'good_details',
  'good_service',
  'goods_product_url',
  'goods_video',
  'good_stock',
  'net_content',
  'quality_time',
  'production_license',
  'product_number',
  'category',
  'packing',
  'specs',
]
const pictures = ['good_img', 'good_img_thumbnail']

/** What a form says of a goods; the pictures are stored already, or come as text. */
function written(fields: Fields): Partial<Product> {
  const sent = (names: string[], read: (value: unknown) => unknown) =>
    names.filter((name) => fields[name] !== undefined).map((name) => [name, read(fields[name])])
  const kept = (value: unknown) => (String(value).startsWith('data:') ? storeDataUrl(value, 'goods') : value)
  const found = Object.fromEntries([
    ...sent(numbers, (value) => Number(value) || 0),
    ...sent(texts, (value) => String(value ?? '')),
    ...sent(pictures, kept),
  ]) as Partial<Product>
  if (found.good_stock === '') found.good_stock = '无限大'
  if (found.good_img) found.good_imgb = [found.good_img]
  // Prices that were typed for another kind of goods don't count.
  if (found.goods_type && found.goods_type !== 2) found.kill_price = 0
  if (found.goods_type && found.goods_type !== 4) found.advance_price = 0
  return found
}

const normOf = (id: number, { name, price, start_num, inventory }: Fields) => ({
  id,
  name: String(name),
  price: Number(price) || 0,
  start_num: Number(start_num) || 1,
  inventory: /^\d+$/.test(String(inventory)) ? Number(inventory) : ('' as const),
  activity_price: 0,
})

const ownGoods = (shop: Shop) => products.filter((one) => one.merchant_message_id === shop.id && !one.deleted)
const ownOne = (shop: Shop, id: unknown) => ownGoods(shop).find((one) => one.id === Number(id))
const ownClasses = (shop: Shop) => shopCategories.filter((one) => one.merchant_message_id === shop.id)

/** Why a class can't be called so. */
function misnamed(shop: Shop, { id, name }: Fields) {
  const text = String(name ?? '').trim()
  if (!text) return '请填写分类名称'
  return ownClasses(shop).some((one) => one.name === text && one.id !== Number(id)) && '已经有这个分类了'
}

/** What a merchant sells, and the classes in which his shop shows it. */
export const productArea: Area = {
  merchant: {
    GoodList: requireMerchant(({ keyword }, shop) =>
      ok(
        ownGoods(shop)
          .filter((one) => one.good_name.includes(String(keyword ?? '').trim()))
          .toSorted((one, other) => other.id - one.id)
          .map(addCategoriesToProduct),
      ),
    ),
    GoodAdd: requireMerchant(({ norm = [], ...fields }, shop) => {
      const sent = written(fields)
      if (!sent.good_name || !sent.good_price || !sent.good_img) return refuse('商品信息不完整')
      const id = nextId(products)
      products.push({
        ...createProduct(id, shop.id),
        ...sent,
        create_time: formatTime(nowInSeconds()),
        review_ends: nowInSeconds() + reviewTakes,
        goodNorm: (norm as Fields[]).map((one, at) => normOf(id * 10 + at + 1, one)),
      })
      return ok()
    }),
    GoodEditor: requireMerchant(({ id, ...fields }, shop) => {
      const goods = ownOne(shop, id)
      if (!goods) return refuse('没有找到这件商品')
      const sent = Object.entries(written(fields)).filter(
        ([name, value]) => String(value) !== String(goods[name] ?? ''),
      )
      if (!sent.length) return refuse('商品信息无变动')
      // No page changes what a size costs.
      const followers = goods.goodNorm.filter(({ price }) => price === goods.good_price)
      Object.assign(goods, Object.fromEntries(sent))
      for (const norm of followers) norm.price = goods.good_price
      // What was refused is looked at again.
      if (getReviewStatus(goods) === reviews.refused)
        Object.assign(goods, { status: reviews.running, review_ends: nowInSeconds() + reviewTakes })
      return ok()
    }),
    GoodsOn: requireMerchant(({ id, good_shelves_status }, shop) => {
      const goods = ownOne(shop, id)
      if (!goods || getReviewStatus(goods) !== reviews.passed) return refuse('审核通过后才能上架')
      goods.good_shelves_status = Number(good_shelves_status) === 1 ? 1 : 2
      return ok()
    }),
    // Orders and favourites still know it.
    GoodDel: requireMerchant(({ id }, shop) => {
      const goods = ownOne(shop, id)
      if (!goods) return refuse('没有找到这件商品')
      goods.deleted = true
      return ok()
    }),
    GoodAddimg: requireMerchant(({ good_img }) => {
      const path = storeDataUrl(good_img, 'goods')
      return path ? ok(path) : refuse('不能上传这种文件')
    }),
    addNorm: requireMerchant(({ good_id, ...fields }, shop) => {
      const goods = ownOne(shop, good_id)
      if (!goods || !fields.name || !Number(fields.price)) return refuse('规格信息不完整')
      const norm = normOf(Math.max(goods.id * 10, ...goods.goodNorm.map(({ id }) => id)) + 1, fields)
      goods.goodNorm.push(norm)
      return ok(norm)
    }),
    delNorm: requireMerchant(({ id }, shop) => {
      const goods = ownGoods(shop).find(({ goodNorm }) => goodNorm.some((one) => one.id === Number(id)))
      if (!goods) return refuse('没有找到这个规格')
      goods.goodNorm = goods.goodNorm.filter((one) => one.id !== Number(id))
      return ok()
    }),
    ClassifyList: requireMerchant((_fields, shop) => ok(ownClasses(shop))),
    ClassifyAdd: requireMerchant(({ name, sort, status }, shop) => {
      const why = misnamed(shop, { name })
      if (why) return refuse(why)
      shopCategories.push({
        id: nextId(shopCategories),
        merchant_message_id: shop.id,
        name: String(name).trim(),
        classify_img: shop.merchant_img ?? '',
        sort: Number(sort),
        status: Number(status),
      })
      return ok()
    }),
    ClassifyEditor: requireMerchant(({ id, name, sort, status }, shop) => {
      const found = ownClasses(shop).find((one) => one.id === Number(id))
      const why = found ? misnamed(shop, { id, name }) : '没有找到这个分类'
      if (why) return refuse(why)
      Object.assign(found!, { name: String(name).trim(), sort: Number(sort), status: Number(status) })
      return ok()
    }),
    ClassifyDel: requireMerchant(({ id }, shop) => {
      const at = shopCategories.findIndex((one) => one.id === Number(id) && one.merchant_message_id === shop.id)
      if (at < 0) return refuse('没有找到这个分类')
      if (ownGoods(shop).some(({ classify_id }) => classify_id === Number(id))) return refuse('分类下还有商品')
      shopCategories.splice(at, 1)
      return ok()
    }),
  },
  user: {
    getBrand: () => ok(brands.map((brand_name) => ({ brand_name }))),
  },
}
