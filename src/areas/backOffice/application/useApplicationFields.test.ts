/*
 * Tests which fields the application form requires from each type of applicant. The first test
 * starts with an empty form and repeats the check, filling in the first invalid field each time,
 * so it covers both the set of required fields and the order of their errors. The second test
 * covers documents that were part of a rejected application.
 */
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { createApplicationForm } from './merchantApplication'
import { useApplicationFields } from './useApplicationFields'

vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))

const businessDocumentErrors = ['请上传营业执照照片', '请上传营业许可证']
const idCardErrors = ['请上传身份证人像面', '请上传身份证国徽面']
const bankAccountErrors = ['请选择开户行', '请填写正确的银行卡号', '请输入持卡人姓名']
const [nameError, servicePhoneError, mobileError, categoryError] = [
  '请填写商户名称',
  '请填写正确的客服电话',
  '请填写正确的手机号码',
  '请选择经营类目',
] as const

// Reapplying users aren't asked for documents here, because the form is empty when the fields are
// created and only documents present at that moment stay required.
test.each([
  [
    'shop',
    false,
    [...businessDocumentErrors, ...idCardErrors, nameError, servicePhoneError, categoryError, ...bankAccountErrors],
  ],
  ['person', false, [...idCardErrors, nameError, mobileError, categoryError]],
  ['enterprise', false, [...idCardErrors, nameError, mobileError, categoryError]],
  ['shop', true, [servicePhoneError, categoryError, ...bankAccountErrors]],
  ['person', true, [servicePhoneError, categoryError]],
  ['enterprise', true, [servicePhoneError, categoryError, ...bankAccountErrors]],
] as const)('shows the errors of a %s one after the other (reapplying: %s)', (applicantType, isReapplying, errors) => {
  const form = reactive(createApplicationForm())
  const fields = useApplicationFields(form, applicantType, { isReapplying, isLocked: () => false })
  // The limit of 20 in the loop ends the test with a readable list if an error never goes away.
  const shownErrors: string[] = []
  // Correct each field once its error has been shown.
  while (!fields.check() && shownErrors.length < 20) {
    const [field] = fields.errors.value.keys()
    shownErrors.push(fields.getError(field!))
    // A field can write to several form values. For the category, this picks `classify_two`, which
    // is the required one.
    const fieldName = [field!.name].flat().at(-1)!
    // One value fits all fields: its 16 characters meet the minimum length of both the phone
    // number (10) and the bank card number (16).
    Object.assign(form, { [fieldName]: '6222020000001088' })
  }
  expect(shownErrors).toEqual(errors)
})

test('requires a new picture if the user removes one from a rejected application', () => {
  const record = { id_card_img: 'front.png,back.png', business_license_image: 'licence.png' }
  const form = reactive(createApplicationForm(record))
  const fields = useApplicationFields(form, 'shop', { record, isReapplying: true, isLocked: () => false })
  // The picture must be removed after the fields have been created, otherwise it wouldn't count as
  // submitted. `business_license_img` is missing from the record, so it causes no earlier error.
  form.back = ''
  fields.check()
  const [firstInvalidField] = fields.errors.value.keys()
  expect(fields.getError(firstInvalidField!)).toBe(idCardErrors[1])
})
