/*
 * Finds out what each kind of applicant has to fill in, by checking an empty form, noting the
 * message of the first field at fault, filling that field and checking again until nothing is
 * missing. The order of the messages is therefore tested too.
 */
import { reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { formOf } from './application'
import { applicationFields } from './fields'

vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))

const licences = ['请上传营业执照照片', '请上传营业许可证']
const card = ['请上传身份证人像面', '请上传身份证国徽面']
const account = ['请选择开户行', '请填写正确的银行卡号', '请输入持卡人姓名']
const [name, service, mobile, trade] = [
  '请填写商户名称',
  '请填写正确的客服电话',
  '请填写正确的手机号码',
  '请选择经营类目',
] as const

test.each([
  ['shop', false, [...licences, ...card, name, service, trade, ...account]],
  ['person', false, [...card, name, mobile, trade]],
  ['enterprise', false, [...card, name, mobile, trade]],
  ['shop', true, [service, trade, ...account]],
  ['person', true, [service, trade]],
  ['enterprise', true, [service, trade, ...account]],
] as const)('what a %s is asked for, one after the other (after a refusal: %s)', (applicant, again, words) => {
  // The form is empty even in the cases after a refusal, so no paper counts as sent before and
  // none is asked for there.
  const form = reactive(formOf())
  const fields = applicationFields(form, applicant, { again, locked: () => false })
  const said: string[] = []
  while (!fields.check() && said.length < 20) {
    const [field] = fields.errors.value.keys()
    said.push(fields.getError(field!))
    // The category field has two names, and the last, classify_two, is the one that `check` asks
    // for. The value has 16 characters, enough for the phone (10) and the card number (16).
    Object.assign(form, { [[field!.name].flat().at(-1)!]: '6222020000001088' })
  }
  expect(said).toEqual(words)
})

test('a picture that is taken out of a refused application has to be replaced', () => {
  const record = { id_card_img: 'front.png,back.png', business_license_image: 'licence.png' }
  const form = reactive(formOf(record))
  const fields = applicationFields(form, 'shop', { record, again: true, locked: () => false })
  // This has to come after `applicationFields`, which notes at its call which papers the form
  // holds.
  form.back = ''
  fields.check()
  const [first] = fields.errors.value.keys()
  expect(fields.getError(first!)).toBe(card[1])
})
