/*
 * Walks through each way of penning animals, supplying one answer per round, and compares the
 * collected toasts with the expected sequence of requests.
 */
import { expect, test, vi } from 'vitest'
import { penSheet, steps } from './steps'

const said = vi.hoisted(() => [] as string[])
// Only `toast` is replaced; the module's other exports stay real.
vi.mock('@/common/feedback', async (real) => ({ ...(await real()), toast: (text: string) => said.push(text) }))

const animals = [{ id: 1 }]
const answers = {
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
  ['in', 'head', '请添加牛只 请上传检疫证'],
  [
    'out',
    'truck',
    '请输入车牌号 请输入重量 请输入单价 请上传磅单 请添加牛只 请输入收货方公司名称 请输入收货方联系人 请输入收货方联系电话',
  ],
  ['out', 'head', '请添加牛只 请输入收货方公司名称 请输入收货方联系人 请输入收货方联系电话'],
] as const)('penning %s by %s asks for one thing after the other', (step, way, words) => {
  const settings = steps[step][way]
  const { above, check } = penSheet(settings)
  let listed: object[] = []
  // The array is shared by all table rows, so messages of the previous row must go first.
  said.length = 0
  for (const name of settings.checks) {
    expect(check(listed)).toBe(false)
    // Animals are passed to `check` as an argument, while other answers go into the sheet.
    if (name === 'animals') listed = animals
    else above.form[name] = answers[name]
  }
  expect(check(listed)).toBe(true)
  expect(said.join(' ')).toBe(words)
})
