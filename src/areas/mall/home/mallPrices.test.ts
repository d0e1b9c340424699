/*
 * Checks how a product and a buyer become a price with discounts, then a cart line, and finally
 * the totals over several lines. The first table sends each case through both the price
 * calculation and the line creation, so the two must agree on who gets which discount. The
 * expected values pin down whole-cent rounding and the string formats on the line.
 */
import { expect, test } from 'vitest'
import type { MallProductDetails, MallCartLine } from '@/records/mall'
import { calculatePriceForBuyer, createCartLine, calculateCartTotals } from './mallPrices'

/**
 * Passing null for `thirdGoods` spreads to nothing, so only merchant ID 0 remains, which a cart
 * line turns into null.
 */
const createProduct = (
  thirdGoods: MallProductDetails['thirdGoods'],
  otherFields: MallProductDetails = {},
): MallProductDetails => ({
  id: 7,
  title: '保温壶',
  cover: 'pot.jpg',
  stock: 30,
  guide_price: 5000,
  agreement_price: 4000,
  transport: 6,
  thirdGoods: { merchant_id: 0 as never, ...thirdGoods },
  ...otherFields,
})
const member = { isReseller: false, membership: { lv: 2 } }
/**
 * Level 0 counts as no membership, yet the member discount is still calculated to show what a
 * membership would save.
 */
const nonMember = { isReseller: false, membership: { lv: 0 } }
const reseller = { isReseller: true, membership: { lv: 2 } }
const purchase = { id: 7, type: 2, quantity: 1 }
const allDiscounts = { lv_discount: 90, coupon_limit: '5', profit: 10 }

const memberLineFields = { member_price: '5.00', member_discount: 90, coupon: 5 }
// `hasDiscount` depends on what this buyer really gets: a member discount alone leaves it false
// for a non-member, while a coupon limit of 5 yuan makes it true.
test.each([
  [
    'a member',
    allDiscounts,
    member,
    { hasDiscount: true, memberDiscountInCents: 500, discountedPriceInCents: 4000 },
    memberLineFields,
  ],
  [
    'a buyer without a membership',
    allDiscounts,
    nonMember,
    { hasDiscount: true, memberDiscountInCents: 500, discountedPriceInCents: 4500 },
    { coupon: 5 },
  ],
  [
    'a buyer without a membership if there is only a member discount',
    { lv_discount: 90 },
    nonMember,
    { hasDiscount: false, memberDiscountInCents: 500 },
    {},
  ],
  [
    'a member if there is no member discount',
    { lv_discount: 100 },
    member,
    { hasDiscount: false, memberDiscountInCents: 0 },
    {},
  ],
  ['a member if the server sends no discounts', null, member, { hasDiscount: false, discountedPriceInCents: 5000 }, {}],
  [
    'a reseller',
    allDiscounts,
    reseller,
    { priceInCents: 4400, hasDiscount: false, memberDiscountInCents: 0, couponLimitInCents: 0 },
    { is_sell: 1 },
  ],
])('calculates the discounts for %s', (_name, discounts, buyer, expectedPrice, expectedLineFields) => {
  expect(calculatePriceForBuyer(createProduct(discounts), buyer)).toMatchObject(expectedPrice)
  const line = createCartLine(createProduct(discounts), buyer, purchase)
  const { member_price, member_discount, coupon, is_sell, price } = line
  expect({ member_price, member_discount, coupon, is_sell }).toEqual(expectedLineFields)
  expect(price).toBe(buyer.isReseller ? '44.00' : '50.00')
})

// The variant's empty image stays empty instead of falling back to the product's cover. The ID and
// type come from the purchase, and type 1 leaves `transport` empty although the product has a fee
// of 6. The discount follows the variant's price: 5 percent of 1000 cents is 0.50.
test('a cart line describes the chosen variant, or the product if there are no variants', () => {
  const variant = { id: 'b2', spec_value_names: '大号', image: '', stock: 3, guide_price: 1000 }
  const coupon = { id: 4, money: 8 }
  const variantPurchase = { id: '99', type: '1', quantity: 2, variant, coupon }
  expect(createCartLine(createProduct({ lv_discount: 95 }), member, variantPurchase)).toEqual({
    sku: 'b2',
    num: 2,
    cover: '',
    sku_name: '大号',
    title: '保温壶',
    max: 3,
    price: '10.00',
    goods_id: '99',
    type: '1',
    transport: '',
    merchant_id: null,
    member_price: '0.50',
    member_discount: 95,
    single_coupon: 4,
    single_coupon_money: 8,
  })
  expect(createCartLine(createProduct(null), nonMember, purchase)).toMatchObject({
    sku: '',
    cover: 'pot.jpg',
    sku_name: '保温壶',
    max: 30,
    transport: 6,
  })
})

// Shipping and coupon limits count per unit: 6.5 yuan for two units is 1300 cents, and 0.5 yuan
// for three is 150. Only the first line has a `member_price`, so only its 3030 cents earn a member
// discount.
test('adds up the amounts of all cart lines', () => {
  const createLine = (fields: Partial<MallCartLine>) => ({ num: 1, transport: '', ...fields }) as MallCartLine
  const lines = [
    createLine({ price: '10.10', num: 3, member_price: '0.51', member_discount: 95, coupon: 0.5 }),
    createLine({ price: '19.90', num: 2, transport: '6.5' }),
  ]
  expect(calculateCartTotals(lines)).toEqual({
    productsInCents: 7010,
    memberDiscountInCents: 152,
    shippingInCents: 1300,
    couponLimitInCents: 150,
  })
})
