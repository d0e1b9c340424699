import type { DoorSupplierRecord } from '../../../src/areas/doors/doorProduct.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import {
  getStoreBrandId,
  getStoreBrands,
  doorBrands,
  doorCart,
  doorCategories,
  doorContracts,
  findDoorProduct,
  findDoorVariant,
  doorProducts,
  doorSignatures,
  findDoorSupplier,
  doorSuppliers,
  hasSignedAllContracts,
  hasSignedContract,
  findShopIdOfBrand,
  getVariantStock,
  type DoorCartLine,
  type DoorProduct,
  type DoorSupplier,
} from '../../data/doors.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { nextId } from '../../tables.ts'
import { getDoorProductReviews } from './orders.ts'
import { isTradingCompanyOwner } from './people.ts'

const getVariantPrices = ({ norm: variants }: DoorProduct) => variants.map(({ price }) => price)
const getLowestVariantPrice = (product: DoorProduct) => Math.min(...getVariantPrices(product))

/**
 * Returns the public data of one of a supplier's brands, including up to three products. Defaults to the main brand.
 */
function getPublicBrandData(supplier: DoorSupplier, brandId = supplier.id): DoorSupplierRecord {
  // Leave out the data that only the server needs.
  const { shippingAddresses, managers, salesmen, drivers, ...publicData } = supplier
  const brand = doorBrands.find(({ id }) => id === brandId)!
  const brandProducts = doorProducts.filter((product) => product.brandId === brandId)
  return {
    ...publicData,
    id: brandId,
    // The main brand has no name of its own, so use the supplier's name.
    merchant_name: brand.name ? `${supplier.merchant_abbreviation_name}·${brand.name}` : supplier.merchant_name,
    goods: brandProducts.slice(0, 3).map((product) => ({
      good_img_thumbnail: product.picture,
      min_price: getLowestVariantPrice(product),
    })),
  }
}

/**
 * Returns the reply to a request for a supplier's store. The store contains the products of one brand or, without a
 * brand id, of the whole shop. The user can filter the products by name and category.
 */
function createStoreReply(brandId: unknown, shopId: unknown, { good_name: keyword = '', goods_type }: Fields) {
  const brands = getStoreBrands(brandId as number, shopId as number)
  const supplier = findDoorSupplier(brands[0]?.shopId)
  if (!supplier) return refuse('没有找到这个供应商')

  const matchingProducts = doorProducts.filter((product) => {
    const isInStore = brands.some(({ id }) => id === product.brandId)
    const matchesName = product.good_name.includes(String(keyword).trim())
    const matchesCategory = !goods_type || product.categoryId === Number(goods_type)
    return isInStore && matchesName && matchesCategory
  })
  const onlyBrandId = brands.length === 1 ? brands[0]!.id : undefined
  const supplierBrands = doorBrands.filter(({ shopId: brandShopId }) => brandShopId === supplier.id)
  return ok({
    merchantInfo: getPublicBrandData(supplier, onlyBrandId),
    goodCate: doorCategories,
    goods: matchingProducts.map((product) => ({
      id: product.id,
      good_name: product.good_name,
      good_img_thumbnail: product.picture,
      price: getLowestVariantPrice(product),
    })),
    list: supplierBrands.map(({ id }) => getPublicBrandData(supplier, id)),
    // 1 would mean that the supplier's products have been copied to the user's own trading company.
    is_out: 0,
  })
}

const findCartLine = (personId: number, variantId: unknown) =>
  doorCart.find((line) => line.personId === personId && line.variantId === Number(variantId))

function setCartLineQuantity(line: DoorCartLine | undefined, quantity: number) {
  if (!line) return refuse('购物车里没有这件商品')
  const isValidQuantity = quantity >= 1
  if (!isValidQuantity) return refuse('数量不对')
  const stock = getVariantStock(findDoorVariant(line.variantId)!)
  // If the cart contains more units than the shop has in stock, let the user remove one unit at a time.
  const maxQuantity = Math.max(stock, line.quantity - 1)
  if (quantity > maxQuantity) return refuse('库存不足')
  line.quantity = quantity
  return ok(null, '修改成功')
}

/** API methods for stores, contracts with suppliers, and carts. */
export const doorStoreArea: Area = {
  door: {
    myMerchant: requireLogin(({ merchant_name: keyword = '' }, { me }) => {
      // The trading company buys from all suppliers at once, so the app doesn't show it a list of suppliers.
      if (isTradingCompanyOwner(me.id)) return ok([])
      const matchingSuppliers = doorSuppliers.filter(({ merchant_name }) =>
        merchant_name.includes(String(keyword).trim()),
      )
      return ok(matchingSuppliers.map((supplier) => getPublicBrandData(supplier)))
    }),
    followMerchant: requireLogin((fields) => {
      // Some pages send a shop id in `merchantId`, others a brand id.
      const id = fields.merchantId
      const isShopId = Boolean(findDoorSupplier(id))
      return isShopId ? createStoreReply(0, id, fields) : createStoreReply(id, 0, fields)
    }),
    followMerchantb: requireLogin((fields) => createStoreReply(fields.pinpai, fields.merchantId, fields)),
    getMerchantName: ({ pinpai: brandId }) => {
      const supplier = findDoorSupplier(findShopIdOfBrand(brandId))
      return supplier ? ok(getPublicBrandData(supplier, Number(brandId) || undefined)) : refuse('没有找到这个供应商')
    },
    goodsDetail: ({ goodId }) => {
      const product = findDoorProduct(goodId)
      if (!product) return refuse('商品已下架')
      const { picture, norm: variants, brandId, categoryId, ...otherData } = product
      const prices = getVariantPrices(product)
      const supplier = findDoorSupplier(findShopIdOfBrand(brandId))!
      return ok({
        ...otherData,
        norm: variants,
        good_img: [picture, getPicturePath('toolbox', 'sand')],
        good_img_thumbnail: picture,
        good_img_thumbnailb: getPicturePath('artist-palette', 'sand'),
        min_price: Math.min(...prices),
        max_price: Math.max(...prices),
        good_price: prices[0],
        // Count unlimited stock as 9999 units.
        inventory: variants.reduce((sum, variant) => sum + Math.min(getVariantStock(variant), 9999), 0),
        good_details: `<p>${product.good_name}，下单前请核对尺寸。</p><p>不含安装。</p>`,
        orderDiscuss: getDoorProductReviews(product.id),
        merchantInfo: getPublicBrandData(supplier),
      })
    },

    checkDoorAgreenmentStatus: requireLogin(({ merchant_message_id }, { me }) => {
      const shopId = findShopIdOfBrand(merchant_message_id) ?? merchant_message_id
      return ok(null, { auth: hasSignedAllContracts(me.id, shopId) ? 1 : 0 })
    }),
    agreement: requireLogin(({ merchant_message_id, type }, { me }) => {
      const shopId = findShopIdOfBrand(merchant_message_id) ?? Number(merchant_message_id)
      const wantsSignedContracts = Number(type) === 1
      const contracts = doorContracts.filter(
        (contract) =>
          (!shopId || contract.shopId === shopId) && hasSignedContract(me.id, contract.id) === wantsSignedContracts,
      )
      return ok(
        contracts.map((contract) => ({
          id: contract.id,
          title: `${contract.title}（${findDoorSupplier(contract.shopId)!.merchant_abbreviation_name}）`,
        })),
      )
    }),
    agreementDetail: ({ agreement_id }) => {
      const contract = doorContracts.find(({ id }) => id === Number(agreement_id))
      return contract ? ok(contract) : refuse('没有找到这份合同')
    },
    getAgreement: requireLogin(({ agreement_id }, { me }) => {
      const contractIds = String(agreement_id).split(',').map(Number)
      const areAllKnown = contractIds.every((contractId) => doorContracts.some(({ id }) => id === contractId))
      if (!areAllKnown) return refuse('没有找到这份合同')
      for (const contractId of contractIds) {
        if (!hasSignedContract(me.id, contractId)) doorSignatures.push({ personId: me.id, contractId })
      }
      return ok(null, '签署成功')
    }),

    myCar: requireLogin(({ merchant_message_id, pinpai }, { me }) => {
      const brands = getStoreBrands(pinpai, merchant_message_id)
      const supplier = findDoorSupplier(brands[0]?.shopId)
      const lines = doorCart.filter((line) => line.personId === me.id && brands.some(({ id }) => id === line.brandId))
      return ok({
        merchant_info: supplier && getPublicBrandData(supplier),
        list: lines.map((line) => {
          const variant = findDoorVariant(line.variantId)!
          const { good_name, picture, postage } = findDoorProduct(variant.good_id)!
          return {
            ...variant,
            id: line.id,
            norm_id: variant.id,
            norm_name: variant.name,
            good_name,
            good_img_thumbnail: picture,
            postage,
            good_num: line.quantity,
          }
        }),
      })
    }),
    addCar: requireLogin(({ norm_id, good_num, pinpai }, { me }) => {
      const variant = findDoorVariant(norm_id)
      if (!variant) return refuse('请选择规格')
      const line = findCartLine(me.id, norm_id)
      const addedQuantity = Number(good_num)
      const quantity = (line?.quantity ?? 0) + addedQuantity
      const isValidQuantity = addedQuantity >= 1
      if (!isValidQuantity || quantity > getVariantStock(variant)) return refuse('库存不足')

      // Each brand's store has its own cart, so remember in which store the user added the product.
      const brandId = getStoreBrandId(pinpai, findDoorProduct(variant.good_id)!)
      if (line) Object.assign(line, { brandId, quantity })
      else doorCart.push({ id: nextId(), personId: me.id, brandId, variantId: variant.id, quantity })
      return ok(null, '加入成功')
    }),
    delCar: requireLogin(({ norm_id }, { me }) => {
      const line = findCartLine(me.id, norm_id)
      if (line) doorCart.splice(doorCart.indexOf(line), 1)
      return ok(null, '删除成功')
    }),
    changeNum: requireLogin(({ norm_id, type, good_num }, { me }) => {
      const line = findCartLine(me.id, norm_id)
      const currentQuantity = line?.quantity ?? 0
      // `type` is 1 to add one unit, 2 to remove one unit, or 3 to set the exact quantity.
      if (Number(type) === 1) return setCartLineQuantity(line, currentQuantity + 1)
      if (Number(type) === 2) return setCartLineQuantity(line, currentQuantity - 1)
      return setCartLineQuantity(line, Number(good_num))
    }),
  },
}
