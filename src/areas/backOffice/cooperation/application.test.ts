/*
 * Checks which error the application form reports first, with the referrer's number required and
 * with `alone` set.
 */
import { expect, test } from 'vitest'
import { useApplication } from './application'

const [own, other] = ['13800000008', '13800000002']

test.each([
  ['', '12', '', '请输入姓名', '请输入姓名'],
  ['何静', '1380000000', other, '手机号格式错误', '手机号格式错误'],
  ['何静', '16800000008', other, '手机号格式错误', '手机号格式错误'],
  ['何静', own, '', '手机号格式错误', undefined],
  ['何静', own, other, undefined, undefined],
])('"%s" with %s, recommended by "%s"', (name, mobile, mobileb, fault, faultAlone) => {
  // Row one also has a bad phone number, yet the name's message is expected, so field order
  // matters.
  const faultOf = ({ fields }: ReturnType<typeof useApplication>) => {
    Object.assign(fields.form, { name, mobile, mobileb })
    return fields.markErrors()
  }
  expect(faultOf(useApplication('申请'))).toBe(fault)
  expect(faultOf(useApplication('申请', { alone: true }))).toBe(faultAlone)
})
