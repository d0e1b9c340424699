import type { Numeric } from '../../src/common/numeric.ts'
import { getDoorPicturePath, getHomeBannerPath, getPicturePath, type Tint } from '../pictures/paths.ts'
import { table } from '../tables.ts'

/** A company that sells doors to dealers. The company and its shop have the same id. */
export interface DoorSupplier {
  id: number
  merchant_name: string
  merchant_abbreviation_name: string
  merchant_img: string
  /** 1: dealers buy on credit, 2: doors are made to order, 3: dealers reserve doors from stock. */
  merchant_type: number
  merchant_phone: string
  merchant_introduce: string
  merchant_detail: string
  merchant_address: string
  merchant_imgs: string
  /** Addresses from which the supplier ships doors. */
  shippingAddresses: string[]
  /** User ids of the employees who review and price the dealers' orders. */
  managers: number[]
  /** User ids of the employees who order on behalf of consumers. */
  salesmen: number[]
  /** User ids of the employees who deliver doors. */
  drivers: number[]
}

const factoryId = 3446

const createSampleSupplier = (
  id: number,
  merchant_type: number,
  [merchant_name, merchant_abbreviation_name]: [string, string],
  [picture, tint]: [string, Tint],
  merchant_introduce: string,
  merchant_address: string,
  otherValues: Partial<DoorSupplier> = {},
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
  shippingAddresses: [merchant_address, '青禾县物流园 6 号库'],
  managers: [],
  salesmen: [],
  drivers: [],
  ...otherValues,
})

export const doorSuppliers = table('doorSuppliers', () => [
  createSampleSupplier(
    factoryId,
    1,
    ['桑溪木门厂', '桑溪木门'],
    ['door', 'amber'],
    '三十年老厂，实木门和套装门，先拿货后结账。',
    '青禾县桑溪镇工业路 8 号',
    { managers: [121], salesmen: [122], drivers: [104] },
  ),
  createSampleSupplier(
    3447,
    2,
    ['青禾整木定制', '青禾整木'],
    ['couch-and-lamp', 'sand'],
    '护墙板、衣柜、门，一家定齐，按图生产。',
    '青禾县石桥镇木器巷 20 号',
  ),
  createSampleSupplier(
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
export const findDoorSupplier = (id: unknown) => doorSuppliers.find((supplier) => supplier.id === Number(id))

/** The suppliers' brands. Each supplier has a nameless main brand with the supplier's own id, and may have others. */
export const doorBrands = table('doorBrands', () => [
  ...doorSuppliers.map(({ id }) => ({ id, shopId: id, name: '' })),
  { id: 3451, shopId: factoryId, name: '老榆木系列' },
])

/** Variant of a door product, such as a size or colour. */
interface DoorVariant {
  id: number
  good_id: number
  name: string
  price: number
  /** Deposit for one unit, in yuan. */
  start_num: number
  /** Number of units in stock, or "无限大" (unlimited). */
  inventory: number | string
}
export interface DoorProduct {
  id: number
  brandId: number
  good_name: string
  /** Id of one of the `doorCategories`. */
  categoryId: number
  picture: string
  /** Shipping fee for one unit, in yuan. */
  postage: number
  /** Shipping time, as free text. */
  goods_product: string
  /** The product's variants. */
  norm: DoorVariant[]
}

export const doorCategories = [
  { id: 1, title: '卧室门' },
  { id: 2, title: '入户门' },
  { id: 3, title: '五金配件' },
]

const createSampleProduct = (
  id: number,
  brandId: number,
  categoryId: number,
  good_name: string,
  picture: string,
  postage: number,
  variants: [name: string, price: number, deposit: number, stock: number | string][],
): DoorProduct => ({
  id,
  brandId,
  categoryId,
  good_name,
  picture,
  postage,
  goods_product: categoryId === 3 ? '当天发货' : '定金到账后 20 天内发货',
  norm: variants.map(([name, price, start_num, inventory], index) => ({
    id: id * 10 + index,
    good_id: id,
    name,
    price,
    start_num,
    inventory,
  })),
})

export const doorProducts = table('doorGoods', () => [
  createSampleProduct(5501, factoryId, 1, '橡木套装门', getDoorPicturePath('panels', 'oak'), 20, [
    ['白色 2050×850', 860, 258, 40],
    ['胡桃色 2050×850', 920.5, 276.15, 12],
    ['胡桃色 2100×900', 980, 294, 0],
  ]),
  createSampleProduct(5502, factoryId, 1, '烤漆静音门', getDoorPicturePath('bars', 'white'), 20, [
    ['左开 2050×850', 690, 200, '无限大'],
    ['右开 2050×850', 690, 200, '无限大'],
  ]),
  createSampleProduct(5503, factoryId, 2, '钢木入户门', getDoorPicturePath('bars', 'steel'), 60, [
    ['甲级 2050×960', 1980, 600, 8],
  ]),
  createSampleProduct(5504, 3451, 1, '老榆木对开门', getDoorPicturePath('double', 'elm'), 45, [
    ['2100×1400', 3280, 980, 3],
  ]),
  createSampleProduct(5511, 3447, 1, '隐框护墙门', getDoorPicturePath('plain', 'green'), 35, [
    ['按图定制', 1560, 468, '无限大'],
  ]),
  createSampleProduct(5512, 3447, 2, '铜木复合大门', getDoorPicturePath('double', 'copper'), 120, [
    ['双开 2400×1800', 6800, 2040, 5],
  ]),
  createSampleProduct(5521, 3448, 3, '静音门锁', getPicturePath('locked', 'teal'), 2.5, [
    ['黑色', 68, 20, 260],
    ['拉丝银', 72.35, 21.7, 180],
  ]),
  createSampleProduct(5522, 3448, 3, '缓冲合页（一副）', getPicturePath('nut-and-bolt', 'sand'), 1, [
    ['4 寸', 18.8, 5.6, 900],
  ]),
])
export const findDoorProduct = (id: unknown) => doorProducts.find((product) => product.id === Number(id))
export const findDoorVariant = (id: unknown) =>
  doorProducts.flatMap((product) => product.norm).find((variant) => variant.id === Number(id))
/** Returns the number of units in stock. "无限大" means that the stock is unlimited. */
export const getVariantStock = ({ inventory }: DoorVariant) => (inventory === '无限大' ? Infinity : Number(inventory))

/** Returns the brands that a store sells: only the given brand or, without a brand id, all brands of the shop. */
export function getStoreBrands(brandId: Numeric | undefined | null, shopId: Numeric | undefined | null) {
  const hasBrandId = Number(brandId) > 0
  if (hasBrandId) return doorBrands.filter((brand) => brand.id === Number(brandId))
  return doorBrands.filter((brand) => brand.shopId === Number(shopId))
}

/** Returns the id of the shop that sells a brand, or undefined for an unknown brand. */
export const findShopIdOfBrand = (brandId: unknown) => doorBrands.find((brand) => brand.id === Number(brandId))?.shopId

/**
 * Returns the brand in whose store the user buys a product. A store can also sell products of the shop's other brands.
 * Defaults to the product's own brand, because some pages don't send the store's brand.
 */
export function getStoreBrandId(requestedBrandId: unknown, product: DoorProduct) {
  const isKnownBrand = Boolean(findShopIdOfBrand(requestedBrandId))
  return isKnownBrand ? Number(requestedBrandId) : product.brandId
}

/** The suppliers' contracts. Before dealers can buy from a supplier, they have to sign all of its contracts. */
export const doorContracts = table('doorContracts', () =>
  doorSuppliers.flatMap(({ id, merchant_name }) => [
    { id: id * 10 + 1, shopId: id, title: '供货合同', content: createContractHtml(merchant_name, '供货') },
    { id: id * 10 + 2, shopId: id, title: '货款结算协议', content: createContractHtml(merchant_name, '结算') },
  ]),
)
function createContractHtml(supplierName: string, subject: string) {
  return `<h3>${subject}条款</h3><p>甲方：${supplierName}</p><p>一、甲方按订单供货，乙方按约定的时间付款。</p><p>二、货到当日验收，有问题三天内提出。</p><p>三、其他事项由双方商量解决。</p>`
}
export const doorSignatures = table('doorSignatures', () => {
  const createSignatures = (personId: number, shopId: number) => [
    { personId, contractId: shopId * 10 + 1 },
    { personId, contractId: shopId * 10 + 2 },
  ]
  return [
    ...createSignatures(105, 3447),
    ...createSignatures(105, 3448),
    ...createSignatures(123, 3447),
    ...createSignatures(123, 3448),
    ...createSignatures(121, factoryId),
    ...createSignatures(122, factoryId),
    ...createSignatures(104, factoryId),
    ...createSignatures(122, 3448),
    ...createSignatures(123, factoryId),
  ]
})
export const hasSignedContract = (personId: number, contractId: number) =>
  doorSignatures.some((signature) => signature.personId === personId && signature.contractId === contractId)
export const hasSignedAllContracts = (personId: number, shopId: unknown) =>
  doorContracts
    .filter((contract) => contract.shopId === Number(shopId))
    .every((contract) => hasSignedContract(personId, contract.id))

export interface DoorCartLine {
  id: number
  /** Id of the user who owns the cart. */
  personId: number
  /** Id of the brand in whose store the user added the product. */
  brandId: number
  variantId: number
  quantity: number
}
/** The cart lines of all users. An order removes its products from the cart. */
export const doorCart = table('doorCart', (): DoorCartLine[] => [
  { id: 1, personId: 105, brandId: 3447, variantId: 55110, quantity: 2 },
  { id: 2, personId: 105, brandId: 3448, variantId: 55210, quantity: 6 },
])
