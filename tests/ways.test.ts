import { expect, test } from 'vitest'
import {
  describeSubmissionDifferences,
  replyFailures,
  recordPaymentFlow,
  testFailureCase,
  testSecondPayment,
} from '../scripts/paymentFlow.ts'
import { people } from '../server/data/people.ts'
import { endSessions } from '../server/sessions.ts'
import { openPhone, type Phone } from './browser.ts'
import { paymentFlows } from './ways.ts'

/**
 * API paths whose replies affect the price or the recipient of a payment, for three payment flows. `npm run ways` tests
 * all replies in all payment flows.
 */
const criticalPaths = {
  'payment in a shop': ['/api/coupon/scanList', '/api/coupon/couponThird'],
  'mall product': ['/api/user/getUserCard', '/api/good/searchSingleCoupon'],
  'school fee': ['/api/merchant/getMerchantOne'],
}

const findPaymentFlow = (flowName: string) => paymentFlows.find(({ name }) => name === flowName)!

// Each of these tests goes through its payment flow several times, while a dozen other phones may use the same machine.
const longTimeout = { timeout: 1_200_000 }
test.each(Object.entries(criticalPaths))(
  '%s: sends the same order even if one reply from the server is lost, refused or late',
  longTimeout,
  async (name, paths) => {
    const flow = findPaymentFlow(name)
    const { submissions, paths: requestedPaths, problem } = await recordPaymentFlow(openPhone, flow)
    expect(problem).toBeUndefined()
    expect(requestedPaths).toEqual(expect.arrayContaining(paths))
    const problems: string[] = []
    for (const path of paths) {
      for (const failure of replyFailures) {
        const problem = await testFailureCase(openPhone, flow, { path, failure }, submissions)
        if (problem) problems.push(`${path} ${failure}: ${problem}`)
      }
    }
    expect(problems).toEqual([])
  },
)

test.each(['unpaid order', 'freight costs'])(
  '%s: asks before a second payment if the server hasn’t registered the first one yet',
  longTimeout,
  async (name) => expect(await testSecondPayment(openPhone, findPaymentFlow(name))).toBeUndefined(),
)

/** Creates a step that signs the user in and waits until the app has left the login page. */
const createLoginStep = (mobile: string) => async (phone: Phone) => {
  await phone.signIn(mobile)
  await expect.poll(() => phone.page.url(), { timeout: 5000 }).not.toContain('login')
}

// These tests also fail if the user has to tap a button again after the login.
test.each([
  ['mall product', 'a guest', '立即购买'],
  ['merchant’s product', 'a guest', '确认购买'],
  ['mall cart', 'a user with an expired login', '提交订单'],
  ['campus card', 'a user with an expired login', '微信'],
])('%s: sends the same order once if %s has to sign in after tapping "%s"', async (name, userType, button) => {
  const flow = findPaymentFlow(name)
  const { submissions } = await recordPaymentFlow(openPhone, flow)
  const person = people.find(({ record }) => record.user_nickname === flow.as)!
  const buttonIndex = flow.steps.indexOf(button)
  const isGuest = userType === 'a guest'
  const expireLogin = async () => endSessions(person.id)
  const steps = [
    ...flow.steps.slice(0, buttonIndex),
    ...(isGuest ? [] : [expireLogin]),
    button,
    createLoginStep(person.mobile),
    ...flow.steps.slice(buttonIndex + 1),
  ]
  const openPhoneForTest = () => openPhone(isGuest ? {} : flow)
  const result = await recordPaymentFlow(openPhoneForTest, { ...flow, steps })
  expect(result.problem).toBeUndefined()
  const submissionsWithoutLogin = result.submissions.filter(({ to }) => to !== '/api/user/login')
  expect(describeSubmissionDifferences(submissions, submissionsWithoutLogin)).toBeUndefined()
})
