/*
 * Checks through the API that the shops listed for three campaign industries pass the voucher
 * check used at payment.
 */
import { expect, test } from 'vitest'
import { canUseLotteryVouchers } from '../../../src/areas/general/scanPay/coupons.ts'
import { callApi } from '../../testing.ts'

test('all shops on the campaign page accept lottery vouchers, and several of them are restaurants', async () => {
  const getCampaignShops = async (classify_one: number) =>
    (await callApi('/api/consume_subscribe/getMerchantEnd', { classify_one, page: 1, keyword: '' })).data as {
      id: number
    }[]
  const restaurants = await getCampaignShops(74)
  // Needs at least four restaurants, so an empty list can't let the loop below pass without
  // checking a shop.
  expect(restaurants.length).toBeGreaterThan(3)
  for (const { id } of [...restaurants, ...(await getCampaignShops(353)), ...(await getCampaignShops(112))]) {
    const shop = (await callApi('/api/merchant/getMerchantOne', { merchant_id: id })).msg
    // The shop's name is the assertion message, so a failure shows which shop was refused.
    expect(canUseLotteryVouchers(shop), shop.merchant_name).toBe(true)
  }
})
