/*
 * Checks the first error that the partner application form reports, with a required and with an
 * optional referrer.
 */
import { expect, test } from 'vitest'
import { usePartnerApplicationForm } from './usePartnerApplicationForm'

/**
 * The prefixes 198 and 166 must both pass, while 128 in the third row must fail.
 */
const [applicant, referrer] = ['19800000008', '16600000002']

test.each([
  ['', '12', '', '请输入姓名', '请输入姓名'],
  ['何静', '1380000000', referrer, '手机号格式错误', '手机号格式错误'],
  ['何静', '12800000008', referrer, '手机号格式错误', '手机号格式错误'],
  ['何静', applicant, '', '手机号格式错误', undefined],
  ['何静', applicant, referrer, undefined, undefined],
])(
  'validates the name "%s", the phone number "%s" and the referrer "%s"',
  (name, mobile, mobileb, error, errorWithOptionalReferrer) => {
    const findFormError = ({ fields }: ReturnType<typeof usePartnerApplicationForm>) => {
      Object.assign(fields.form, { name, mobile, mobileb })
      return fields.markErrors()
    }
    // Each call builds its own form, so values and errors from the first can't affect the second.
    expect(findFormError(usePartnerApplicationForm('申请'))).toBe(error)
    expect(findFormError(usePartnerApplicationForm('申请', { isReferrerOptional: true }))).toBe(
      errorWithOptionalReferrer,
    )
  },
)
