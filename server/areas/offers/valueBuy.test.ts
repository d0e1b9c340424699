import { expect, test } from 'vitest'
import { vouchersOpen } from '../../../src/areas/general/scanPay/coupons.ts'
import { callApi } from '../../testing.ts'

test('whoever the campaign names takes its vouchers, the restaurants first of all', async () => {
  const named = async (classify_one: number) =>
    (await callApi('/api/consume_subscribe/getMerchantEnd', { classify_one, page: 1, keyword: '' })).data as {
      id: number
    }[]
  expect((await named(74)).length).toBeGreaterThan(3)
  for (const { id } of [...(await named(74)), ...(await named(353)), ...(await named(112))]) {
    const shop = (await callApi('/api/merchant/getMerchantOne', { merchant_id: id })).msg
    expect(vouchersOpen(shop), shop.merchant_name).toBe(true)
  }
})
