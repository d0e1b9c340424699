import type { MerchantRecord, ShopRecord } from '../../src/records/merchant.ts'
import { getShopWindowPath, getPicturePath, type Tint } from '../pictures/paths.ts'
import { nextId, table } from '../tables.ts'
import { hospitalCategoryId, hospitals } from './hospitals.ts'
import { places, type Place } from './places.ts'
import { bashuSchoolId, schools } from './schools.ts'
import { shelves } from './shelves.ts'
import { stalls } from './stalls.ts'

/** A merchant with the fields that the pages of all areas need. */
export interface Shop extends ShopRecord {
  id: number
  /** The owner's user ID, or 0 if the shop belongs to the platform or its owner has no account. */
  user_id: number
  /** Status of the merchant application: 1 under review, 2 approved, 3 rejected. */
  status: number
  /** Price for the shop's members, as a percentage of the regular price. */
  merchant_good_discount: number
  /** Show the merchant only in the lists of these categories. Used for places that aren't shops, such as schools. */
  onlyIn?: number[]
  /** The shop's balance before its first payment, in cents. */
  openingBalance: number
  [field: string]: unknown
}

/** ID of the platform's own shop. */
export const platformShopId = 36948

/** Returns the pictures of a shop's sample products, which are defined in either `shelves` or `stalls`. */
function getSampleProductPictures(shopId: number) {
  const shopShelves = shelves.filter((shelf) => shelf.shopId === shopId)
  const shopStalls = stalls.filter((stall) => stall.id === shopId)
  return [
    ...shopShelves.flatMap(({ products }) => products.map(([, , , picture]) => picture)),
    ...shopStalls.flatMap(({ products }) => products.map(([, , picture]) => picture)),
  ]
}

/** Returns up to three pictures of a shop's window, each with two or three of the shop's products side by side. */
function getShopWindowPicturePaths(shopId: number) {
  const pictures = getSampleProductPictures(shopId)
  const picturesByWindow = [pictures.slice(0, 3), pictures.slice(3, 6), pictures.slice(6, 9)]
  const windowsWithSeveralProducts = picturesByWindow.filter((windowPictures) => windowPictures.length > 1)
  return windowsWithSeveralProducts.map((windowPictures) => {
    const drawings = windowPictures.map(([drawing]) => drawing).join('.')
    const [, backgroundTint] = windowPictures[0]!
    return getShopWindowPath(drawings, backgroundTint)
  })
}

const restaurantCategoryId = 2

/** Prices for members as a percentage of the regular price, keyed by shop ID. */
const memberPricePercentages: Record<number, number> = { 11: 85, 12: 98, 14: 90, 15: 88, 16: 92, 17: 95 }

/** Categories in the talent portal, keyed by shop ID. Only these shops accept payments from the talent wallet. */
const talentPortalCategories: Record<number, string> = {
  11: '超市',
  14: '美食',
  15: '其它',
  16: '超市',
  17: '超市',
  18: '超市',
  21: '美食',
  22: '超市',
  23: '超市',
  24: '超市',
  25: '美食',
  26: '美食',
  29: '其它',
  30: '其它',
  36: '其它',
  37: '娱乐',
  38: '其它',
}

/** Fields of an ordinary shop that accepts city vouchers. Big supermarkets have `consume_type: 1` instead. */
const cityVoucherFields = { consume_status: 1, consume_type: 2 }

/** Creates a shop with default values for most fields. `otherFields` overrides them. */
function createShop(
  id: number,
  ownerId: number,
  name: string,
  shortDescription: string,
  [drawing, tint]: [string, Tint],
  [address, latitude, longitude]: [string, number, number],
  otherFields: Partial<Shop> = {},
): Shop {
  const mainPicture = getPicturePath(drawing, tint)
  const phone = `0771-6810${String(id).padStart(3, '0').slice(-3)}`
  return {
    id,
    user_id: ownerId,
    merchant_name: name,
    shop_name: name,
    merchant_img: mainPicture,
    merchant_imgs: getShopWindowPicturePaths(id).join(',') || mainPicture,
    merchant_sketch: shortDescription,
    merchant_introduce: shortDescription,
    merchant_label: '',
    merchant_address: address,
    merchant_city_address: '青禾县',
    latitude,
    longitude,
    lat: latitude,
    lng: longitude,
    phone,
    merchant_phone: phone,
    customer_phone: phone,
    merchant_type: 0,
    classify_one: 1,
    classify_two: 11,
    discuss_star: 98,
    avg: 4.9,
    shop_sales_num: 1260,
    takefood_status: 1,
    // Offer delivery only. Shops don't see whether a buyer wants to pick up an order, so they would deliver it anyway.
    take_goods: '1',
    member_status: 1,
    merchant_good_discount: memberPricePercentages[id] ?? 100,
    collect_status: 1,
    consume_status: 0,
    consume_type: 0,
    user_card_status: 0,
    jiankong_status: 0,
    is_vip: 0,
    merchant_personnel: talentPortalCategories[id] ? 2 : 1,
    personnel_tag: talentPortalCategories[id] ?? '',
    status: 2,
    openingBalance: 0,
    ...otherFields,
  }
}

/** Creates a merchant record for a place that isn't a shop, such as a school or a park. */
const createMerchantRecordForPlace = (
  { id, name, sketch, picture, place: location, categoryIds, about }: Place,
  otherFields: Partial<Shop> = {},
) =>
  createShop(id, 0, name, sketch, picture, location, {
    onlyIn: categoryIds,
    classify_one: 0,
    classify_two: categoryIds[0],
    merchant_detail: about,
    shop_sales_num: 0,
    ...otherFields,
  })

export const shops = table('shops', () => [
  createShop(
    platformShopId,
    0,
    'Lumaro惠选',
    '县里六个镇的好东西，当天到店',
    ['shopping-bags', 'red'],
    ['青禾县人民路 1 号', 29.5421, 106.5512],
  ),
  createShop(
    11,
    102,
    '老槐树粮油铺',
    '三代人卖米，现碾现装，满 59 送到家',
    ['ear-of-corn', 'amber'],
    ['青禾县桑溪镇槐树街 12 号', 29.5487, 106.5566],
    {
      merchant_label: '现碾现装/满 59 送到家',
      openingBalance: 7_652_670,
      automatic_cash: 1,
      cash_card_no: '6228480402564890018',
      cash_card_type: 1,
      cash_holder_name: '周德海',
      cash_bank_name: 'ABC',
      intoa: {
        status: 2,
        id_card_img: [getPicturePath('identification-card', 'blue'), getPicturePath('identification-card', 'red')].join(
          ',',
        ),
        business_license_img: getPicturePath('scroll', 'amber'),
        store_interior_img: getPicturePath('sheaf-of-rice', 'sand'),
        door_first_img: getPicturePath('convenience-store', 'teal'),
        checkstand_img: '',
      },
      ...cityVoucherFields,
      user_card_status: 1,
    },
  ),
  createShop(
    12,
    105,
    '许木匠门铺',
    '实木门定做，上门量尺，二十天装好',
    ['door', 'sand'],
    ['青禾县石桥镇木器巷 3 号', 29.5312, 106.5701],
    {
      openingBalance: 3_560_000,
      merchant_type: 1,
      classify_one: 5,
      classify_two: 51,
      shop_sales_num: 86,
    },
  ),
  createShop(
    13,
    103,
    '桑溪吴家牛场',
    '散养黄牛，一牛一标，看得见草场',
    ['cow', 'green'],
    ['青禾县桑溪镇南坡 6 组', 29.5633, 106.5423],
    {
      openingBalance: 960_000,
      jiankong_status: 3,
      merchant_phone: '13800000003',
      classify_one: 4,
      classify_two: 41,
      shop_sales_num: 42,
    },
  ),
  createShop(
    14,
    109,
    '桑溪早点铺',
    '五点半开门，豆浆油条热乎着送',
    ['steaming-bowl', 'red'],
    ['青禾县桑溪镇车站旁', 29.5479, 106.5549],
    {
      collect_status: 0,
      takefood_status: 2,
      takefood_bz: '2.00',
      ...cityVoucherFields,
      classify_one: 2,
      classify_two: 21,
      shop_sales_num: 5230,
      avg: 4.8,
    },
  ),
  createShop(
    15,
    0,
    '小满理发',
    '剪、烫、染，老人上门不加钱',
    ['scissors', 'violet'],
    ['青禾县槐树街 20 号', 29.5492, 106.5571],
    {
      classify_one: 3,
      classify_two: 31,
      shop_sales_num: 318,
    },
  ),
  createShop(
    16,
    0,
    '何家蜂园',
    '南坡百花蜜，自己养自己摇',
    ['honeybee', 'amber'],
    ['青禾县南坡村 2 组', 29.5688, 106.5391],
    {
      tan: 1,
    },
  ),
  createShop(17, 0, '春芽水果店', '早上摘，中午到店', ['basket', 'green'], ['青禾县人民路 33 号', 29.5433, 106.5528], {
    classify_two: 12,
    shop_sales_num: 2140,
  }),
  createShop(
    18,
    110,
    '万家大超市',
    '两层楼，米面油肉一趟买齐',
    ['convenience-store', 'blue'],
    ['青禾县人民路 60 号', 29.5418, 106.5535],
    {
      consume_status: 1,
      consume_type: 1,
      classify_two: 12,
      shop_sales_num: 8420,
    },
  ),
  createShop(
    19,
    123,
    '永和建材贸易',
    '替门店统一进货，一家对账',
    ['package', 'violet'],
    ['青禾县物流园 2 号楼', 29.5301, 106.5628],
    { merchant_type: 1, classify_one: 5, classify_two: 51, shop_sales_num: 0 },
  ),
  createShop(
    20,
    113,
    '石桥孟家牛场',
    '自家养，自家车送',
    ['ox', 'amber'],
    ['青禾县石桥镇五里坡 7 组', 29.5274, 106.5742],
    {
      openingBalance: 640_000,
      merchant_phone: '13800000013',
      jiankong_status: 2,
      classify_one: 4,
      classify_two: 41,
      shop_sales_num: 18,
    },
  ),
  createShop(3006, 0, '农家集市', '各村合作社自己摆的摊', ['hut', 'green'], ['青禾县河边集市', 29.5401, 106.5602]),
  createShop(
    4553,
    0,
    '商户进货仓',
    '只给商户开的批发仓',
    ['package', 'blue'],
    ['青禾县工业园 8 号', 29.5266, 106.5654],
  ),
  createShop(
    2251,
    0,
    '青禾智能家居',
    '空气开关、烟雾和燃气报警器，上门装',
    ['light-bulb', 'teal'],
    ['青禾县人民路 31 号', 29.5422, 106.5526],
  ),
  createShop(
    7286,
    0,
    '青禾耳标站',
    '牛羊耳标、芯片和读卡器',
    ['label', 'teal'],
    ['青禾县畜牧站一楼', 29.5377, 106.5489],
  ),
  ...stalls.map(
    ({ id, owner = 0, name, sketch, picture, place, categoryIds, label, sold, avg, trade, takesCards, products }) =>
      createShop(id, owner, name, sketch, picture, place, {
        // Leave out the product whose picture is already the shop's main picture.
        merchant_imgs: products
          .map(([, , productPicture]) => getPicturePath(...productPicture))
          .filter((path) => path !== getPicturePath(...picture))
          .join(','),
        classify_one: categoryIds[0],
        classify_two: categoryIds[1],
        merchant_label: label,
        shop_sales_num: sold,
        avg: avg ?? 4.9,
        trade,
        // All restaurants accept city vouchers.
        ...(categoryIds[0] === restaurantCategoryId && cityVoucherFields),
        user_card_status: takesCards ? 1 : 0,
      }),
  ),
  ...schools.map(({ code, payType = 1, ...school }) =>
    createMerchantRecordForPlace(school, {
      classify_one: 254,
      school_code: code,
      bashu: school.id === bashuSchoolId ? 1 : 0,
      pay_type: payType,
    }),
  ),
  ...hospitals.map(({ id, name, sketch, picture, place }) =>
    createShop(id, 0, name, sketch, picture, place, {
      onlyIn: [hospitalCategoryId],
      classify_two: hospitalCategoryId,
      shop_sales_num: 0,
    }),
  ),
  ...places.map((place) => createMerchantRecordForPlace(place)),
])

/** Adds the shop of a new merchant, with a default picture and address. */
export function addShop(ownerId: number, name: string, otherFields: Partial<Shop>) {
  const defaultPicture: [string, Tint] = ['convenience-store', 'sand']
  const defaultLocation: [string, number, number] = ['青禾县桑溪镇槐树街', 29.549, 106.5569]
  const newShop = createShop(nextId(), ownerId, name, '', defaultPicture, defaultLocation, {
    shop_sales_num: 0,
    ...otherFields,
  })
  shops.push(newShop)
}

export const findShopById = (id: unknown) => shops.find((shop) => shop.id === Number(id))
export const findShopByOwner = (personId: number) => shops.find((shop) => shop.user_id === personId)

/** Returns a shop's public data. Leaves out its balance, bank card and application documents. */
export function toPublicShopRecord(shop: Shop): ShopRecord {
  // All fields before `publicFields` are private.
  const {
    openingBalance,
    automatic_cash,
    cash_card_no,
    cash_card_type,
    cash_holder_name,
    cash_bank_name,
    intoa,
    ...publicFields
  } = shop as Shop & MerchantRecord
  return publicFields
}
