import { toYuan } from '../../../src/common/money.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { mallProducts } from '../../data/mall.ts'
import { findProductById, findStockError, isProductAvailable } from '../../data/products.ts'
import { nextId, table } from '../../tables.ts'

/** One product in a user's cart. Each shop has a separate cart. */
interface CartRow {
  id: number
  user_id: number
  /** ID of the shop, or 0 for the platform's mall. */
  merchant_message_id: number
  /** ID of the shop's product, or 0 for a product of the mall. */
  good_id: number
  /** ID of the chosen variant, or 0 if the product has no variants. */
  norm_id: number
  /** Quantity of a shop's product. For a product of the mall, this is always 1, and `data` contains the quantity. */
  good_num: number
  /** ID of the user who shared the product with the buyer. */
  distribution_id: string | number
  /** For a product of the mall, the JSON text that the app has sent. Empty for a shop's product. */
  data: string
}

const defaultCartRow = {
  merchant_message_id: 0,
  good_id: 0,
  norm_id: 0,
  good_num: 1,
  distribution_id: '',
  data: '',
}

/** Creates a sample cart row for a product of the mall, as if a platform member had added the product. */
function createSampleMallCartRow(id: number, productId: number, quantity: number): CartRow {
  const product = mallProducts.find(({ third_id }) => third_id === productId)!
  const { type, title, image, lv_discount: percentForMembers } = product
  const [variant] = product.options
  const priceInCents = variant?.cents ?? product.cents
  const memberFields = {
    // Despite its name, `member_price` is the amount that members save.
    member_price: toYuan((priceInCents * (100 - percentForMembers)) / 100),
    member_discount: percentForMembers,
  }
  const line = {
    sku: variant?.id ?? '',
    num: quantity,
    cover: variant?.image || image,
    sku_name: variant?.spec_value_names ?? title,
    title,
    max: variant?.stock ?? product.stock,
    price: toYuan(priceInCents),
    goods_id: productId,
    type,
    transport: '',
    merchant_id: null,
    ...(percentForMembers < 100 && memberFields),
  }
  return { ...defaultCartRow, id, user_id: 101, data: JSON.stringify(line) }
}

export const cart = table('cart', (): CartRow[] => [
  { ...defaultCartRow, id: 1, user_id: 101, merchant_message_id: 11, good_id: 2103 },
  { ...defaultCartRow, id: 2, user_id: 108, merchant_message_id: 14, good_id: 2401, good_num: 2 },
  { ...defaultCartRow, id: 3, user_id: 108, merchant_message_id: 14, good_id: 2402 },
  createSampleMallCartRow(4, 885017, 1),
  createSampleMallCartRow(5, 885013, 2),
  createSampleMallCartRow(6, 885012, 1),
])

/**
 * Returns the quantity that a cart row should have after a request. The app sends either the new quantity in
 * `change_shop_num`, or the number of units to add in `good_num`.
 */
function getNewCartQuantity({ change_shop_num: newQuantity, good_num }: Fields, row: CartRow | undefined) {
  const hasNewQuantity = Boolean(newQuantity) || newQuantity === 0
  if (hasNewQuantity) return Number(newQuantity)
  const currentQuantity = row?.good_num ?? 0
  const addedUnits = Number(good_num) || 1
  return currentQuantity + addedUnits
}

/**
 * Returns an error message if the product isn't on sale, if the user hasn't chosen one of its variants, or if the shop
 * has fewer units than the user wants in the cart.
 */
function findAddToCartError(productId: number, variantId: number, quantity: number) {
  const product = findProductById(productId)
  if (!product || !isProductAvailable(product)) return '商品已下架'
  const variants = product.goodNorm
  const needsVariant = variants.length > 0 && !variants.some(({ id }) => id === variantId)
  return needsVariant ? '请选择规格' : findStockError(product, variantId, quantity)
}

export const cartArea: Area = {
  user: {
    getShopCartList: requireLogin(({ merchant_message_id }, { me }) => {
      const shopId = Number(merchant_message_id ?? 0)
      const rows = cart.filter((row) => row.user_id === me.id && row.merchant_message_id === shopId)
      const findVariant = ({ good_id, norm_id }: CartRow) =>
        findProductById(good_id)?.goodNorm.find(({ id }) => id === norm_id)
      return ok(rows.map((row) => ({ ...row, norm: findVariant(row) ?? null })))
    }),
    // The app also uses this API method to add products of the mall. In that case, `data` contains the product.
    AddShopCar: requireLogin((fields: Fields, { me }) => {
      const merchant_message_id = Number(fields.merchant_message_id) || 0
      const good_id = Number(fields.good_id) || 0
      const norm_id = Number(fields.norm_id) || 0
      const ownRows = cart.filter((row) => row.user_id === me.id)
      let row = fields.id
        ? ownRows.find(({ id }) => id === Number(fields.id))
        : ownRows.find((ownRow) => good_id > 0 && ownRow.good_id === good_id && ownRow.norm_id === norm_id)
      const quantity = getNewCartQuantity(fields, row)
      if (!Number.isInteger(quantity) || quantity < 1) return refuse('数量不对')
      // Users can always reduce a quantity, even if the product has sold out in the meantime.
      const addsUnits = quantity > (row?.good_num ?? 0)
      const error = merchant_message_id && addsUnits ? findAddToCartError(good_id, norm_id, quantity) : undefined
      if (error) return refuse(error)

      if (!row) {
        row = {
          id: nextId(),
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
      row.good_num = quantity
      return ok({ id: row.id, good_num: row.good_num })
    }),
    DelShopCar: requireLogin(({ id, del }, { me }) => {
      const row = cart.find((cartRow) => cartRow.id === Number(id) && cartRow.user_id === me.id)
      if (!row) return refuse('购物车里没有这件商品')
      row.good_num -= 1
      const removesAllUnits = Number(del) === 1
      if (removesAllUnits || row.good_num < 1) cart.splice(cart.indexOf(row), 1)
      return ok()
    }),
  },
}
