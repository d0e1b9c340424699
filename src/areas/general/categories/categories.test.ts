/*
 * Checks which URL a tap on a subcategory opens in the shop tree and in the product tree. The tree
 * name in each row picks the function to call, and the result must match the last column exactly.
 */
import { expect, test } from 'vitest'
import { getProductSubcategoryUrl, getShopSubcategoryUrl } from './categories'

const getSubcategoryUrl = { apps: getShopSubcategoryUrl, mall: getProductSubcategoryUrl }

// A custom `url` wins, but only the shop tree wraps a non-path in the web page. Ids match as
// numbers or strings, and 3074 under 3065 falls through to the ordinary product list.
test.each([
  ['apps', 1, { id: 11 }, '/pages/merchant/shoplist/shoplist?oneId=1&twoId=11'],
  ['apps', 1, { id: 11, url: '/pages/third_goods/index/index' }, '/pages/third_goods/index/index'],
  ['apps', 1, { id: 11, url: 'mpwx#gh_1#a' }, '/pages/publicPage/web?url=mpwx%23gh_1%23a'],
  ['mall', 1, { id: 11, url: 'mpwx#gh_1#a' }, 'mpwx#gh_1#a'],
  ['mall', 1, { id: 11 }, '/pages/merchant/commoditylist/commoditylist?oneid=1&twoid=11'],
  ['mall', '3027', { id: 5, name: '米&面' }, '/pages/merchant/necessities/goodsList?id=5&title=%E7%B1%B3%26%E9%9D%A2'],
  ['mall', 3065, { id: '3073' }, '/pages/userModule/community/businessCommittee/guaranteedList?id=3073'],
  ['mall', 3065, { id: 3074 }, '/pages/merchant/commoditylist/commoditylist?oneid=3065&twoid=3074'],
] as const)('opens the right page in the %s tree for category %s and subcategory %o', (tree, id, subcategory, url) =>
  expect(getSubcategoryUrl[tree]({ id }, subcategory)).toBe(url),
)
