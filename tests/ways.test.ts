import { expect, test } from 'vitest'
import { faults, learn, tryCase } from '../scripts/tryWay.ts'
import { openPhone } from './browser.ts'
import { ways } from './ways.ts'

/** What lowers a price, or says where the money goes. `npm run ways` tries all that is read on all ways. */
const dearest = {
  'shop by scan': ['/api/coupon/scanList', '/api/coupon/couponThird'],
  'mall goods': ['/api/user/getUserCard', '/api/good/searchSingleCoupon'],
  'school fee': ['/api/merchant/getMerchantOne'],
}

test.each(Object.entries(dearest))('%s: the same is paid though an answer fails once', async (name, paths) => {
  const way = ways.find((one) => one.name === name)!
  const { deeds, paths: read, stuck } = await learn(openPhone, way)
  expect(stuck).toBeUndefined()
  expect(read).toEqual(expect.arrayContaining(paths))
  const wrong: string[] = []
  for (const path of paths) {
    for (const fault of faults) {
      const found = await tryCase(openPhone, way, { path, fault }, deeds)
      if (found) wrong.push(`${path} ${fault}: ${found}`)
    }
  }
  expect(wrong).toEqual([])
})
