import type { Numeric } from '../../src/common/numeric.ts'
import { table } from '../tables.ts'
import { getDoorPicturePath, getHomeBannerPath, getPicturePath, type Tint } from '../pictures/paths.ts'

/** Who makes or sells doors to dealers. His shop has the same id. */
export interface DoorSupplier {
  id: number
  merchant_name: string
  merchant_abbreviation_name: string
  merchant_img: string
  /** 1 gives credit, 2 makes to order, 3 has goods reserved. */
  merchant_type: number
  merchant_phone: string
  merchant_introduce: string
  merchant_detail: string
  merchant_address: string
  merchant_imgs: string
  /** Where he ships from. */
  places: string[]
  /** Who may review orders, sell for him, and drive. */
  managers: number[]
  salesmen: number[]
  drivers: number[]
}

const factoryId = 3446

const supplier = (
  id: number,
  merchant_type: number,
  [merchant_name, merchant_abbreviation_name]: [string, string],
  [picture, tint]: [string, Tint],
  merchant_introduce: string,
  merchant_address: string,
  more: Partial<DoorSupplier> = {},
): DoorSupplier => ({
  id,
  merchant_type,
  merchant_name,
  merchant_abbreviation_name,
  merchant_img: getPicturePath(picture, tint),
  merchant_phone: `0771-681${id}`,
  merchant_introduce,
  merchant_detail: `<p>${merchant_introduce}</p><p>量尺、出图、生产、送货，每一步都有人跟到底。</p>`,
  merchant_address,
  merchant_imgs: [
    getHomeBannerPath(merchant_abbreviation_name, '量尺、生产、送货', `${picture}.factory`, tint),
    getPicturePath(picture, tint),
  ].join(','),
  places: [merchant_address, '青禾县物流园 6 号库'],
  managers: [],
  salesmen: [],
  drivers: [],
  ...more,
})

export const doorSuppliers = table('doorSuppliers', () => [
  supplier(
    factoryId,
    1,
    ['桑溪木门厂', '桑溪木门'],
    ['door', 'amber'],
    '三十年老厂，实木门和套装门，先拿货后结账。',
    '青禾县桑溪镇工业路 8 号',
    { managers: [121], salesmen: [122], drivers: [104] },
  ),
  supplier(
    3447,
    2,
    ['青禾整木定制', '青禾整木'],
    ['couch-and-lamp', 'sand'],
    '护墙板、衣柜、门，一家定齐，按图生产。',
    '青禾县石桥镇木器巷 20 号',
  ),
  supplier(
    3448,
    3,
    ['石桥五金建材批发', '石桥建材'],
    ['hammer', 'teal'],
    '合页、锁具、门套线，现货现发。',
    '青禾县石桥镇建材市场 2 排',
    {
      salesmen: [122],
    },
  ),
])
export const doorSupplier = (id: unknown) => doorSuppliers.find((one) => one.id === Number(id))

/** A brand belongs to a supplier; his own has his id. */
export const doorBrands = table('doorBrands', () => [
  ...doorSuppliers.map(({ id }) => ({ id, shop: id, name: '' })),
  { id: 3451, shop: factoryId, name: '老榆木系列' },
])

/** What one buys: a size or finish of a door. */
interface DoorNorm {
  id: number
  good_id: number
  name: string
  price: number
  /** The deposit for one. */
  start_num: number
  inventory: number | string
}
export interface DoorGoods {
  id: number
  brand: number
  good_name: string
  /** Which of its supplier's categories. */
  category: number
  picture: string
  /** Freight of one piece, in yuan. */
  postage: number
  goods_product: string
  norm: DoorNorm[]
}

export const doorCategories = [
  { id: 1, title: '卧室门' },
  { id: 2, title: '入户门' },
  { id: 3, title: '五金配件' },
]

const goods = (
  id: number,
  brand: number,
  category: number,
  good_name: string,
  picture: string,
  postage: number,
  norms: [name: string, price: number, deposit: number, stock: number | string][],
): DoorGoods => ({
  id,
  brand,
  category,
  good_name,
  picture,
  postage,
  goods_product: category === 3 ? '当天发货' : '定金到账后 20 天内发货',
  norm: norms.map(([name, price, start_num, inventory], index) => ({
    id: id * 10 + index,
    good_id: id,
    name,
    price,
    start_num,
    inventory,
  })),
})

export const doorGoods = table('doorGoods', () => [
  goods(5501, factoryId, 1, '橡木套装门', getDoorPicturePath('panels', 'oak'), 20, [
    ['白色 2050×850', 860, 258, 40],
    ['胡桃色 2050×850', 920.5, 276.15, 12],
    ['胡桃色 2100×900', 980, 294, 0],
  ]),
  goods(5502, factoryId, 1, '烤漆静音门', getDoorPicturePath('bars', 'white'), 20, [
    ['左开 2050×850', 690, 200, '无限大'],
    ['右开 2050×850', 690, 200, '无限大'],
  ]),
  goods(5503, factoryId, 2, '钢木入户门', getDoorPicturePath('bars', 'steel'), 60, [['甲级 2050×960', 1980, 600, 8]]),
  goods(5504, 3451, 1, '老榆木对开门', getDoorPicturePath('double', 'elm'), 45, [['2100×1400', 3280, 980, 3]]),
  goods(5511, 3447, 1, '隐框护墙门', getDoorPicturePath('plain', 'green'), 35, [['按图定制', 1560, 468, '无限大']]),
  goods(5512, 3447, 2, '铜木复合大门', getDoorPicturePath('double', 'copper'), 120, [
    ['双开 2400×1800', 6800, 2040, 5],
  ]),
  goods(5521, 3448, 3, '静音门锁', getPicturePath('locked', 'teal'), 2.5, [
    ['黑色', 68, 20, 260],
    ['拉丝银', 72.35, 21.7, 180],
  ]),
  goods(5522, 3448, 3, '缓冲合页（一副）', getPicturePath('nut-and-bolt', 'sand'), 1, [['4 寸', 18.8, 5.6, 900]]),
])
export const doorGoodsById = (id: unknown) => doorGoods.find((one) => one.id === Number(id))
export const doorNorm = (id: unknown) => doorGoods.flatMap(({ norm }) => norm).find((one) => one.id === Number(id))
export const stockOfNorm = ({ inventory }: DoorNorm) => (inventory === '无限大' ? Infinity : Number(inventory))

const isGiven = (id: Numeric | undefined | null) => Number(id) > 0
/** Whose goods are asked for: one brand, or all of a supplier. Pages that know one id alone send it as either. */
export function brandsFor(brand: Numeric | undefined | null, shop: Numeric | undefined | null) {
  if (isGiven(brand)) return doorBrands.filter(({ id }) => id === Number(brand))
  return doorBrands.filter((one) => one.shop === Number(shop))
}
export const shopOfBrand = (brand: unknown) => doorBrands.find(({ id }) => id === Number(brand))?.shop

/** Contracts of a supplier that dealers sign before they buy, and who has signed which. */
export const doorContracts = table('doorContracts', () =>
  doorSuppliers.flatMap(({ id, merchant_name }) => [
    { id: id * 10 + 1, shop: id, title: '供货合同', content: contractText(merchant_name, '供货') },
    { id: id * 10 + 2, shop: id, title: '货款结算协议', content: contractText(merchant_name, '结算') },
  ]),
)
function contractText(name: string, about: string) {
  return `<h3>${about}条款</h3><p>甲方：${name}</p><p>一、甲方按订单供货，乙方按约定的时间付款。</p><p>二、货到当日验收，有问题三天内提出。</p><p>三、其他事项由双方商量解决。</p>`
}
export const doorSignatures = table('doorSignatures', () => {
  const all = (person: number, shop: number) => [1, 2].map((one) => ({ person, contract: shop * 10 + one }))
  return [
    ...[105, 123].flatMap((person) => [...all(person, 3447), ...all(person, 3448)]),
    ...[121, 122, 104].flatMap((person) => all(person, factoryId)),
    ...all(122, 3448),
    ...all(123, factoryId),
  ]
})
export const hasSigned = (person: number, contract: number) =>
  doorSignatures.some((one) => one.person === person && one.contract === contract)
export const mayBuyFrom = (person: number, shop: unknown) =>
  doorContracts.filter((one) => one.shop === Number(shop)).every(({ id }) => hasSigned(person, id))

export interface DoorCartLine {
  id: number
  person: number
  brand: number
  norm: number
  count: number
}
/** What dealers have put aside; an order takes it out. */
export const doorCart = table('doorCart', (): DoorCartLine[] => [
  { id: 1, person: 105, brand: 3447, norm: 55110, count: 2 },
  { id: 2, person: 105, brand: 3448, norm: 55210, count: 6 },
])
