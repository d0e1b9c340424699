import type { DoorShop } from '../../../src/areas/doors/goods.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId } from '../../tables.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import {
  brandsFor,
  doorBrands,
  doorCart,
  doorCategories,
  doorContracts,
  doorGoods,
  doorGoodsById,
  doorNorm,
  doorSignatures,
  doorSupplier,
  doorSuppliers,
  hasSigned,
  mayBuyFrom,
  shopOfBrand,
  stockOfNorm,
  type DoorCartLine,
  type DoorGoods,
  type DoorSupplier,
} from '../../data/doors.ts'
import { isTradingCompany } from './people.ts'
import { reviewsOf } from './orders.ts'

const pricesOf = ({ norm }: DoorGoods) => norm.map(({ price }) => price)

/** What everybody sees of a supplier, under the name of the brand. */
function shopRecord({ places, managers, salesmen, drivers, ...shop }: DoorSupplier, brand = shop.id): DoorShop {
  const { id, name } = doorBrands.find((one) => one.id === brand)!
  return {
    ...shop,
    id,
    merchant_name: name ? `${shop.merchant_abbreviation_name}·${name}` : shop.merchant_name,
    goods: doorGoods
      .filter((one) => one.brand === id)
      .slice(0, 3)
      .map((one) => ({ good_img_thumbnail: one.picture, min_price: Math.min(...pricesOf(one)) })),
  }
}

function storeOf(brand: unknown, shop: unknown, { good_name = '', goods_type }: Fields) {
  const brands = brandsFor(brand as number, shop as number)
  const seller = doorSupplier(brands[0]?.shop)
  if (!seller) return refuse('没有找到这个供应商')
  const found = doorGoods.filter(
    (one) =>
      brands.some(({ id }) => id === one.brand) &&
      one.good_name.includes(String(good_name).trim()) &&
      (!goods_type || one.category === Number(goods_type)),
  )
  return ok({
    merchantInfo: shopRecord(seller, brands.length === 1 ? brands[0]!.id : undefined),
    goodCate: doorCategories,
    goods: found.map((one) => ({
      id: one.id,
      good_name: one.good_name,
      good_img_thumbnail: one.picture,
      price: Math.min(...pricesOf(one)),
    })),
    list: doorBrands.filter((one) => one.shop === seller.id).map(({ id }) => shopRecord(seller, id)),
    is_out: 0,
  })
}

const lineOf = (person: number, norm: unknown) =>
  doorCart.find((one) => one.person === person && one.norm === Number(norm))

const setCount = (line: DoorCartLine | undefined, count: number) => {
  if (!line) return refuse('购物车里没有这件商品')
  if (!(count >= 1)) return refuse('数量不对')
  if (count > Math.max(stockOfNorm(doorNorm(line.norm)!), line.count - 1)) return refuse('库存不足')
  line.count = count
  return ok(null, '修改成功')
}

/** Suppliers of doors, what they sell, what one puts aside, and the contracts with them. */
export const doorStoreArea: Area = {
  door: {
    myMerchant: requireLogin(({ merchant_name = '' }, { me }) =>
      ok(
        isTradingCompany(me.id)
          ? []
          : doorSuppliers
              .filter((one) => one.merchant_name.includes(String(merchant_name).trim()))
              .map((one) => shopRecord(one)),
      ),
    ),
    followMerchant: requireLogin((fields) => {
      const id = fields.merchantId
      return storeOf(doorSupplier(id) ? 0 : id, doorSupplier(id) ? id : 0, fields)
    }),
    followMerchantb: requireLogin((fields) => storeOf(fields.pinpai, fields.merchantId, fields)),
    getMerchantName: ({ pinpai }) => {
      const shop = doorSupplier(shopOfBrand(pinpai))
      return shop ? ok(shopRecord(shop, Number(pinpai) || undefined)) : refuse('没有找到这个供应商')
    },
    goodsDetail: ({ goodId }) => {
      const found = doorGoodsById(goodId)
      if (!found) return refuse('商品已下架')
      const { picture, norm, brand, category, ...rest } = found
      const seller = doorSupplier(shopOfBrand(brand))!
      const prices = pricesOf(found)
      return ok({
        ...rest,
        norm,
        good_img: [picture, getPicturePath('toolbox', 'sand')],
        good_img_thumbnail: picture,
        good_img_thumbnailb: getPicturePath('artist-palette', 'sand'),
        min_price: Math.min(...prices),
        max_price: Math.max(...prices),
        good_price: prices[0],
        inventory: norm.reduce((sum, one) => sum + Math.min(stockOfNorm(one), 9999), 0),
        good_details: `<p>${found.good_name}，尺寸可以按门洞微调。</p><p>含门套和五金，不含安装。</p>`,
        orderDiscuss: reviewsOf(found.id),
        merchantInfo: shopRecord(seller),
      })
    },

    checkDoorAgreenmentStatus: requireLogin(({ merchant_message_id }, { me }) =>
      ok(null, {
        auth: Number(mayBuyFrom(me.id, shopOfBrand(merchant_message_id) ?? merchant_message_id)),
      }),
    ),
    agreement: requireLogin(({ merchant_message_id, type }, { me }) => {
      const shop = shopOfBrand(merchant_message_id) ?? Number(merchant_message_id)
      const all = doorContracts.filter((one) => !shop || one.shop === shop)
      return ok(
        all
          .filter(({ id }) => hasSigned(me.id, id) === (Number(type) === 1))
          .map(({ id, shop, title }) => ({
            id,
            title: `${title}（${doorSupplier(shop)!.merchant_abbreviation_name}）`,
          })),
      )
    }),
    agreementDetail: ({ agreement_id }) => {
      const found = doorContracts.find(({ id }) => id === Number(agreement_id))
      return found ? ok(found) : refuse('没有找到这份合同')
    },
    getAgreement: requireLogin(({ agreement_id }, { me }) => {
      const ids = String(agreement_id).split(',').map(Number)
      if (!ids.every((id) => doorContracts.some((one) => one.id === id))) return refuse('没有找到这份合同')
      for (const contract of ids) if (!hasSigned(me.id, contract)) doorSignatures.push({ person: me.id, contract })
      return ok(null, '签署成功')
    }),

    myCar: requireLogin(({ merchant_message_id, pinpai }, { me }) => {
      const brands = brandsFor(pinpai, merchant_message_id)
      const shop = doorSupplier(brands[0]?.shop)
      const lines = doorCart.filter((one) => one.person === me.id && brands.some(({ id }) => id === one.brand))
      return ok({
        merchant_info: shop && shopRecord(shop),
        list: lines.map(({ id, norm: normId, count }) => {
          const norm = doorNorm(normId)!
          const { good_name, picture, postage } = doorGoodsById(norm.good_id)!
          return {
            ...norm,
            id,
            norm_id: norm.id,
            norm_name: norm.name,
            good_name,
            good_img_thumbnail: picture,
            postage,
            good_num: count,
          }
        }),
      })
    }),
    addCar: requireLogin(({ norm_id, good_num, pinpai }, { me }) => {
      const norm = doorNorm(norm_id)
      if (!norm) return refuse('请选择规格')
      const line = lineOf(me.id, norm_id)
      const count = (line?.count ?? 0) + Number(good_num)
      if (!(Number(good_num) >= 1) || count > stockOfNorm(norm)) return refuse('库存不足')
      // It lies in the cart of the store where it was chosen.
      const brand = shopOfBrand(pinpai) ? Number(pinpai) : doorGoodsById(norm.good_id)!.brand
      if (line) Object.assign(line, { brand, count })
      else doorCart.push({ id: nextId(doorCart), person: me.id, brand, norm: norm.id, count })
      return ok(null, '加入成功')
    }),
    delCar: requireLogin(({ norm_id }, { me }) => {
      const line = lineOf(me.id, norm_id)
      if (line) doorCart.splice(doorCart.indexOf(line), 1)
      return ok(null, '删除成功')
    }),
    changeNum: requireLogin(({ norm_id, type, good_num }, { me }) => {
      const line = lineOf(me.id, norm_id)
      const count = { 1: (line?.count ?? 0) + 1, 2: (line?.count ?? 0) - 1 }[Number(type)]
      return setCount(line, count ?? Number(good_num))
    }),
  },
}
