/*
 * Checks that an applicant who is logged in gets the loan notice only if the application has a
 * valid phone number and an amount.
 */
import { beforeEach, expect, test } from 'vitest'
import { getNotices, systemNotice } from '../../data/notices.ts'
import { findPersonByMobile } from '../../data/people.ts'
import { callApi, logIn } from '../../testing.ts'

// All cases use the same user, so a notice left over from the first case would make the others
// fail.
beforeEach(() => callApi('/standin/reset'))

/**
 * Has no `loan_lines`, so the third case counts as a service provider's application.
 */
const contact = { loan_name: '周德海', loan_mobile: '13800000002' }
test.each([
  ['notifies a company that has applied for a loan', { ...contact, loan_lines: '500000' }, true],
  ['notifies nobody if the phone number is invalid', { ...contact, loan_lines: '500000', loan_mobile: '138' }, false],
  ['doesn’t send service providers the notice about loans', { ...contact, loan_company: '硬件设备类' }, false],
])('%s', async (_title, application, isNotified) => {
  await callApi('/api/loans/apply_loan', application, await logIn('13800000002'))
  const { id } = findPersonByMobile('13800000002')!
  const urls = getNotices(id, systemNotice).map(({ url }) => url)
  expect(urls.includes('/pages/userModule/loans/loansSuc')).toBe(isNotified)
})
