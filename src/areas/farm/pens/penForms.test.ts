/*
 * Fills in each pen form step by step, in the order of its `checkOrder`, and checks that every
 * failed validation shows just the next missing input.
 */
import { expect, test, vi } from 'vitest'
import { penForms, usePenForm } from './penForms'

/**
 * Vitest moves `vi.mock` above the imports, so the array that its factory uses has to be hoisted
 * too.
 */
const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/common/feedback', async (real) => ({ ...(await real()), toast: (text: string) => toasts.push(text) }))

const validInput = {
  chepai: '渝A7K326',
  weight: '120',
  price: '2.5',
  weight_img: '/bill.jpg',
  dwjyhgzm: '/paper.jpg',
  detailed_address: '河湾肉牛合作社',
  nickname: '丁保田',
  phone: '13900000033',
}

test.each([
  ['in', 'truck', '请添加耳标 请输入重量 请输入车牌号 请输入单价 请上传检疫证 请上传磅单'],
  ['in', 'single', '请添加牛只 请上传检疫证'],
  [
    'out',
    'truck',
    '请输入车牌号 请输入重量 请输入单价 请上传磅单 请添加牛只 请输入收货方公司名称 请输入收货方联系人 请输入收货方联系电话',
  ],
  ['out', 'single', '请添加牛只 请输入收货方公司名称 请输入收货方联系人 请输入收货方联系电话'],
] as const)('the form for "%s" by "%s" reports one missing input after the other', (direction, mode, messages) => {
  const settings = penForms[direction][mode]
  const { above, validate } = usePenForm(settings)
  let animals: object[] = []
  toasts.length = 0
  for (const name of settings.checkOrder) {
    expect(validate(animals)).toBe(false)
    if (name === 'animals') animals = [{ id: 1 }]
    else above.form[name] = validInput[name]
  }
  // The complete form must add no toast, so "in" by "single" ends with two messages for its two
  // checks.
  expect(validate(animals)).toBe(true)
  expect(toasts.join(' ')).toBe(messages)
})
