/*
 * Supplies the members' shop with its people, products, carts and settings, and works out who may
 * use it. A user's role isn't stored on the user: it follows from the staff table first and the
 * member list second. Carts refer to members by user ID and to products by product ID. Amounts
 * come in two forms, whole cents for a member's points and strings in yuan for prices and the
 * delivery fee, so code that combines them has to convert first.
 */
import { MemberType, SaleStatus } from '../../src/areas/city/memberShop/codes.ts'
import type { MemberShopProduct, MemberShopSettings, ShopMember } from '../../src/areas/city/memberShop/shop.ts'
import { getPicturePath, type Tint } from '../pictures/paths.ts'
import { table, formatHoursAgo } from '../tables.ts'
import type { Person } from './people.ts'

/** The roles of users in the members' shop. A `stranger` has no access to the shop. */
export const MemberShopRole = { member: 1, picker: 2, deliverer: 3, stranger: 4 } as const
export type MemberShopRole = (typeof MemberShopRole)[keyof typeof MemberShopRole]

/** Roles of the staff, keyed by user ID. */
export const staffRoles: Record<number, MemberShopRole> = {
  109: MemberShopRole.picker,
  104: MemberShopRole.deliverer,
}

export interface Member extends ShopMember {
  /** The member's user ID. */
  person: number
  type: number
  name: string
  phone: string
  /** Value of the member's points in cents. One point is worth one yuan. */
  cents: number
}
/**
 * The sample orders in `memberOrders` take the first two rows by position, so a row inserted
 * before them would give those orders to somebody else. The 8600 cents in the first row are 86
 * points.
 */
export const shopMembers = table('unionMembers', (): Member[] => [
  {
    person: 101,
    type: MemberType.full,
    name: '林小满',
    phone: '13800000001',
    cents: 8600,
    dname: '工会女工部',
    address: '青禾县桑溪镇槐树街 20 号二楼',
  },
  {
    person: 102,
    type: MemberType.regular,
    name: '周德海',
    phone: '13800000002',
    cents: 0,
    dname: '桑溪镇分会',
    address: '青禾县桑溪镇槐树街 12 号',
  },
])

/**
 * Compares strictly, so the ID must be a number. Returns undefined for users who aren't members.
 */
export const findShopMember = (userId: number) => shopMembers.find(({ person }) => person === userId)

/**
 * A staff role wins over membership, so a member who joins the staff stops being treated as a
 * member here. The truthiness check works because no role has the value 0.
 */
export function getMemberShopRole({ id }: Person): MemberShopRole {
  const staffRole = staffRoles[id]
  if (staffRole) return staffRole
  return findShopMember(id) ? MemberShopRole.member : MemberShopRole.stranger
}

/**
 * The first column of the product rows below refers to these IDs.
 */
export const categories = [
  { id: 1, FullName: '粮油', thumb: getPicturePath('cooked-rice', 'amber') },
  { id: 2, FullName: '日用', thumb: getPicturePath('bucket', 'blue') },
  { id: 3, FullName: '茶点', thumb: getPicturePath('teacup-without-handle', 'green') },
  { id: 4, FullName: '节礼', thumb: getPicturePath('wrapped-gift', 'red') },
]

export interface StoredProduct extends MemberShopProduct {
  id: number
  categoryId: number
}
/**
 * IDs follow from the position in the list, starting at 1. Carts and sample orders refer to them,
 * so add new products at the end: a row inserted at the top would turn product 7, the soap in a
 * cart, into the paper tissues. Prices become strings with two decimals, such as 39.90. The
 * ampersand is escaped only in `content`, which is HTML, while `FullName` keeps the plain
 * character.
 */
export const products = table('memberGoods', (): StoredProduct[] =>
  (
    [
      [1, '桑溪新米 5 公斤', 39.9, '袋', 'cooked-rice', 'red'],
      [1, '菜籽油 5 升', 78, '桶', 'jar', 'amber'],
      [1, '南坡土蜂蜜 500 克', 46.5, '瓶', 'honey-pot', 'amber'],
      [1, '红芸豆 1 公斤', 12.5, '袋', 'beans', 'red'],
      [1, '散养土鸡蛋 30 枚', 36, '盒', 'egg', 'sand'],
      [2, '抽纸 24 包', 42.8, '提', 'roll-of-paper', 'blue'],
      [2, '老肥皂 & 皂盒', 3.3, '块', 'soap', 'teal'],
      [2, '加厚棉袜', 9.9, '双', 'socks', 'sand'],
      [2, '竹扫把', 15, '把', 'broom', 'green'],
      [2, '铁皮水桶', 28, '只', 'bucket', 'blue'],
      [3, '南坡绿茶 250 克', 68, '罐', 'teacup-without-handle', 'green'],
      [3, '桃酥 1 公斤', 22, '盒', 'cookie', 'sand'],
      [3, '炒花生 500 克', 9.5, '袋', 'peanuts', 'sand'],
      [4, '年货大礼包', 168, '份', 'wrapped-gift', 'red'],
      [4, '红灯笼一对', 35, '对', 'red-paper-lantern', 'red'],
    ] as [categoryId: number, name: string, price: number, unit: string, drawing: string, tint: Tint][]
  ).map(([categoryId, name, price, unit, drawing, tint], index) => ({
    id: index + 1,
    categoryId,
    FullName: name,
    UnitName: unit,
    retailprice: price.toFixed(2),
    thumb: drawing && getPicturePath(drawing, tint),
    safe_stock_status: name === '竹扫把' ? SaleStatus.offSale : SaleStatus.onSale,
    content: `<p>${name.replace('&', '&amp;')}，会员价。到提货点凭取货码领取。</p>`,
  })),
)
/**
 * Accepts strings such as '7' as well as numbers. Input that isn't numeric becomes NaN, which
 * equals no ID, and an empty string becomes 0, which no product has.
 */
export const findMemberShopProduct = (id: unknown) => products.find((product) => product.id === Number(id))

/** The products in the carts of all members. */
export const cartLines = table('memberCarts', () => [
  { person: 101, productId: 7, quantity: 2 },
  { person: 101, productId: 4, quantity: 1 },
  { person: 101, productId: 9, quantity: 1 },
])

/**
 * `psMoney` is a string in yuan. `createMemberShopOrder` converts it to cents and adds it only to
 * orders that are delivered.
 */
export const memberShopSettings: MemberShopSettings = {
  vtsc_address: '青禾县工会大院 1 号楼底层',
  shopTime: [9, 18],
  psMoney: '5.00',
}

/** Records of staff deducting points from a member's balance. */
export const deductions = table('pointDeductions', () => [
  { person: 101, create_at: formatHoursAgo(24 * 12), integral: 20 },
])
