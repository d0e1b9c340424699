import type { MerchantRecord, ShopRecord } from '../../src/records/merchant.ts'
import { nextId, table } from '../tables.ts'
import { getShopWindowPath, getPicturePath, type Tint } from '../pictures/paths.ts'
import { hospitalClass, hospitals } from './hospitals.ts'
import { stalls } from './market.ts'
import { places, type Place } from './places.ts'
import { bashuSchoolId, schools } from './schools.ts'
import { shelves } from './shelves.ts'

/** A merchant with everything that any page asks about him. */
export interface Shop extends ShopRecord {
  id: number
  /** Who runs it; nobody for the platform's own shops. */
  user_id: number
  /** Application: 1 under review, 2 approved, 3 refused. */
  status: number
  /** What members pay, in whole percent. */
  merchant_good_discount: number
  /** No shop, but listed in these classes alone, such as a school. */
  onlyIn?: number[]
  /** What was in its purse before the first payment that the server knows, in cents. */
  opening: number
  [field: string]: unknown
}

/** The platform's own shop. */
export const platformShopId = 36948

/** The windows of a shop, with three of the things it sells in each. */
function windowsOf(id: number) {
  const things = [
    ...shelves.filter(({ shop }) => shop === id).flatMap(({ goods }) => goods.map(([, , , picture]) => picture)),
    ...stalls.filter((stall) => stall.id === id).flatMap(({ goods }) => goods.map(([, , picture]) => picture)),
  ]
  const windows = [things.slice(0, 3), things.slice(3, 6), things.slice(6, 9)].filter((three) => three.length > 1)
  return windows.map((three) => getShopWindowPath(three.map(([drawing]) => drawing).join('.'), three[0]![1]))
}

/** Members pay less than all in some shops. */
const forMembers: Record<number, number> = { 11: 85, 12: 98, 14: 90, 15: 88, 16: 92, 17: 95 }

/** Where talents can pay from their wallet, and under which word they find the shop. */
const forTalents: Record<number, string> = {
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

/** Of shops that take the vouchers drawn in the city, as all restaurants do. */
const takesVouchers = { consume_status: 1, consume_type: 2 }

const shop = (
  id: number,
  user_id: number,
  merchant_name: string,
  sketch: string,
  [drawing, tint]: [string, Tint],
  [address, latitude, longitude]: [string, number, number],
  more: Partial<Shop> = {},
): Shop => ({
  id,
  user_id,
  merchant_name,
  shop_name: merchant_name,
  merchant_img: getPicturePath(drawing, tint),
  merchant_imgs: windowsOf(id).join(',') || getPicturePath(drawing, tint),
  merchant_sketch: sketch,
  merchant_introduce: sketch,
  merchant_label: '',
  merchant_address: address,
  merchant_city_address: '青禾县',
  latitude,
  longitude,
  lat: latitude,
  lng: longitude,
  phone: '0771-6810' + String(id).padStart(3, '0').slice(-3),
  merchant_phone: '0771-6810' + String(id).padStart(3, '0').slice(-3),
  customer_phone: '0771-6810' + String(id).padStart(3, '0').slice(-3),
  merchant_type: 0,
  classify_one: 1,
  classify_two: 11,
  discuss_star: 98,
  avg: 4.9,
  shop_sales_num: 1260,
  takefood_status: 1,
  // What the buyer chooses isn't told to the shop, so it would send what he wants to fetch.
  take_goods: '1',
  member_status: 1,
  merchant_good_discount: forMembers[id] ?? 100,
  collect_status: 1,
  consume_status: 0,
  consume_type: 0,
  user_card_status: 0,
  jiankong_status: 0,
  is_vip: 0,
  merchant_personnel: forTalents[id] ? 2 : 1,
  personnel_tag: forTalents[id] ?? '',
  status: 2,
  opening: 0,
  ...more,
})

const listed = ({ id, name, sketch, picture, place, classes, about }: Place, more: Partial<Shop> = {}) =>
  shop(id, 0, name, sketch, picture, place, {
    onlyIn: classes,
    classify_one: 0,
    classify_two: classes[0],
    merchant_detail: about,
    shop_sales_num: 0,
    ...more,
  })

export const shops = table('shops', () => [
  shop(
    platformShopId,
    0,
    'Lumaro惠选',
    '县里六个镇的好东西，当天到店',
    ['shopping-bags', 'red'],
    ['青禾县人民路 1 号', 29.5421, 106.5512],
  ),
  shop(
    11,
    102,
    '老槐树粮油铺',
    '三代人卖米，现碾现装，满 59 送到家',
    ['ear-of-corn', 'amber'],
    ['青禾县桑溪镇槐树街 12 号', 29.5487, 106.5566],
    {
      merchant_label: '现碾现装/满 59 送到家',
      opening: 7_652_670,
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
      ...takesVouchers,
      user_card_status: 1,
    },
  ),
  shop(
    12,
    105,
    '许木匠门铺',
    '实木门定做，上门量尺，二十天装好',
    ['door', 'sand'],
    ['青禾县石桥镇木器巷 3 号', 29.5312, 106.5701],
    {
      opening: 3_560_000,
      merchant_type: 1,
      classify_one: 5,
      classify_two: 51,
      shop_sales_num: 86,
    },
  ),
  shop(
    13,
    103,
    '桑溪吴家牛场',
    '散养黄牛，一牛一标，看得见草场',
    ['cow', 'green'],
    ['青禾县桑溪镇南坡 6 组', 29.5633, 106.5423],
    {
      opening: 960_000,
      jiankong_status: 3,
      merchant_phone: '13800000003',
      classify_one: 4,
      classify_two: 41,
      shop_sales_num: 42,
    },
  ),
  shop(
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
      ...takesVouchers,
      classify_one: 2,
      classify_two: 21,
      shop_sales_num: 5230,
      avg: 4.8,
    },
  ),
  shop(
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
  shop(16, 0, '何家蜂园', '南坡百花蜜，自己养自己摇', ['honeybee', 'amber'], ['青禾县南坡村 2 组', 29.5688, 106.5391], {
    tan: 1,
  }),
  shop(17, 0, '春芽水果店', '早上摘，中午到店', ['basket', 'green'], ['青禾县人民路 33 号', 29.5433, 106.5528], {
    classify_two: 12,
    shop_sales_num: 2140,
  }),
  shop(
    18,
    110,
    '万家大超市',
    '两层楼，米面油肉一趟买齐',
    ['convenience-store', 'blue'],
    ['青禾县人民路 60 号', 29.5418, 106.5535],
    {
      merchant_imgs: [
        getPicturePath('sheaf-of-rice', 'amber'),
        getPicturePath('jar', 'sand'),
        getPicturePath('cut-of-meat', 'red'),
      ].join(','),
      consume_status: 1,
      consume_type: 1,
      classify_two: 12,
      shop_sales_num: 8420,
    },
  ),
  shop(
    19,
    123,
    '永和建材贸易',
    '替门店统一进货，一家对账',
    ['package', 'violet'],
    ['青禾县物流园 2 号楼', 29.5301, 106.5628],
    { merchant_type: 1, classify_one: 5, classify_two: 51, shop_sales_num: 0 },
  ),
  shop(20, 113, '石桥孟家牛场', '自家养，自家车送', ['ox', 'amber'], ['青禾县石桥镇五里坡 7 组', 29.5274, 106.5742], {
    opening: 640_000,
    merchant_phone: '13800000013',
    jiankong_status: 2,
    classify_one: 4,
    classify_two: 41,
    shop_sales_num: 18,
  }),
  shop(3006, 0, '农家集市', '各村合作社自己摆的摊', ['hut', 'green'], ['青禾县河边集市', 29.5401, 106.5602]),
  shop(4553, 0, '商户进货仓', '只给商户开的批发仓', ['package', 'blue'], ['青禾县工业园 8 号', 29.5266, 106.5654]),
  shop(
    2251,
    0,
    '青禾智能家居',
    '空气开关、烟雾和燃气报警器，上门装',
    ['light-bulb', 'teal'],
    ['青禾县人民路 31 号', 29.5422, 106.5526],
  ),
  shop(7286, 0, '青禾耳标站', '牛羊耳标、芯片和读卡器', ['label', 'teal'], ['青禾县畜牧站一楼', 29.5377, 106.5489]),
  ...stalls.map(
    ({ id, owner = 0, name, sketch, picture, place, classes, label, sold, avg, trade, takesCards, goods }) =>
      shop(id, owner, name, sketch, picture, place, {
        // What hangs on its door already isn't shown once more.
        merchant_imgs: goods
          .map(([, , thing]) => getPicturePath(...thing))
          .filter((one) => one !== getPicturePath(...picture))
          .join(','),
        classify_one: classes[0],
        classify_two: classes[1],
        merchant_label: label,
        shop_sales_num: sold,
        avg: avg ?? 4.9,
        trade,
        ...(classes[0] === 2 && takesVouchers),
        user_card_status: takesCards ? 1 : 0,
      }),
  ),
  ...schools.map(({ code, payType = 1, ...school }) =>
    listed(school, {
      classify_one: 254,
      school_code: code,
      bashu: school.id === bashuSchoolId ? 1 : 0,
      pay_type: payType,
    }),
  ),
  ...hospitals.map(({ id, name, sketch, picture, place }) =>
    shop(id, 0, name, sketch, picture, place, {
      onlyIn: [hospitalClass],
      classify_two: hospitalClass,
      shop_sales_num: 0,
    }),
  ),
  ...places.map((place) => listed(place)),
])

/** Somebody has become a merchant. */
export const addShop = (user_id: number, name: string, more: Partial<Shop>) =>
  void shops.push(
    shop(nextId(shops), user_id, name, '', ['convenience-store', 'sand'], ['青禾县桑溪镇槐树街', 29.549, 106.5569], {
      shop_sales_num: 0,
      ...more,
    }),
  )

export const findShopById = (id: unknown) => shops.find((one) => one.id === Number(id))
export const findShopByOwner = (personId: number) => shops.find((one) => one.user_id === personId)

/** What everybody sees of a shop: neither its money and bank card nor its papers. */
export function toShopRecord(shop: Shop): ShopRecord {
  const { opening, automatic_cash, cash_card_no, cash_card_type, cash_holder_name, cash_bank_name, intoa, ...open } =
    shop as Shop & MerchantRecord
  return open
}
