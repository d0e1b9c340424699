import { expect, test } from 'vitest'
import { faults, learn, tryCase } from '../scripts/tryWay.ts'
import { endSessions } from '../server/sessions.ts'
import { people } from '../server/data/people.ts'
import { openPhone, type Phone } from './browser.ts'
import { ways } from './ways.ts'

/** What lowers a price, or says where the money goes. `npm run ways` tries all that is read on all ways. */
const dearest = {
  'shop by scan': ['/api/coupon/scanList', '/api/coupon/couponThird'],
  'mall goods': ['/api/user/getUserCard', '/api/good/searchSingleCoupon'],
  'school fee': ['/api/merchant/getMerchantOne'],
}

// Six times one way take their time beside a dozen other phones.
const patient = { timeout: 400_000 }
test.each(Object.entries(dearest))('%s: the same is paid though an answer fails once', patient, async (name, paths) => {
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

/** A step that ends once he is back from the login. */
const signIn = (mobile: string) => async (phone: Phone) => {
  await phone.signIn(mobile)
  await expect.poll(() => phone.page.url(), { timeout: 5000 }).not.toContain('login')
}

// Nothing is tapped twice: `learn` would say so.
test.each([
  ['mall goods', '立即购买', 'a guest'],
  ['merchant’s goods', '确认购买', 'a guest'],
  ['mall cart', '提交订单', 'a login that has ended'],
  ['school card', '微信', 'a login that has ended'],
])('%s: who signs in at %s pays the same, once, from %s on', async (name, place, whose) => {
  const way = ways.find((one) => one.name === name)!
  const { deeds } = await learn(openPhone, way)
  const person = people.find(({ record }) => record.user_nickname === way.as)!
  const at = way.steps.indexOf(place)
  const isGuest = whose === 'a guest'
  const ends = async () => endSessions(person.id)
  const steps = [
    ...way.steps.slice(0, at),
    ...(isGuest ? [] : [ends]),
    place,
    signIn(person.mobile),
    ...way.steps.slice(at + 1),
  ]
  const found = await learn(() => openPhone(isGuest ? {} : way), { ...way, steps })
  expect(found.stuck).toBeUndefined()
  expect(found.deeds.filter(({ to }) => to !== '/api/user/login')).toEqual(deeds)
})
