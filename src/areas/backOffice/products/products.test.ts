import { mount } from '@vue/test-utils'
import Vant from 'vant'
import { reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { toast } from '@/common/feedback'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'
import { changing, formOf as describedOf, publishing } from './described'
import { trackChanges } from '@/runtime/persist'
import NewNorms from './NewNorms.vue'
import { formOf, requestOf } from './product'
import { productFields } from './productFields'

vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))

const always = ['请输入商品名', '请上传商品缩略图', '请上传商品图', '请输入商品价格', '请输入价格单位'] as const
const classes = ['请选择商品主分类', '请选择商品所属分类']

test.each([
  ['1', '2', [...always, ...classes]],
  ['2', '2', [...always, '秒杀价格不能为空', '秒杀开始时间不能为空', '秒杀结束时间不能为空', ...classes]],
  ['4', '2', [...always, '预售价格不能为空', ...classes]],
  [
    '6',
    '1',
    [
      ...always,
      ...classes,
      ...['净含量', '保质期', '生产许可证号', '产品标准号', '类别', '包装', '规格'].map(
        (name) => `请填写商品规格${name}`,
      ),
    ],
  ],
])('what a goods of kind %s is asked for, one after the other (label: %s)', (goods_type, specs_status, words) => {
  const form = reactive({ ...formOf(), goods_type, specs_status, good_name: '  ' })
  const fields = productFields(form)
  const said: string[] = []
  while (!fields.check() && said.length < 20) {
    const [field] = [fields.first, fields.rest].flatMap(({ errors }) => [...errors.value.keys()])
    said.push(vi.mocked(toast).mock.lastCall![0])
    Object.assign(form, { [[field!.name].flat().at(-1)!]: '12' })
  }
  expect(said).toEqual(words)
})

const [begin, end] = [1798000000, 1798043199]
const millet: MerchantGoodsRecord = {
  id: 2103,
  good_name: '小米',
  goods_type: 2,
  good_img: '/pic/millet.svg',
  good_img_thumbnail: '/pic/millet.svg',
  good_price: 12.5,
  good_price_unit: '元',
  kill_price: 9.9,
  start_time: begin,
  end_time: end,
  good_stock: '无限大',
  classify: { id: 111, name: '米和杂粮' },
  classify_one: { id: 7, name: '活动' },
  classify_two: null,
  brand: 2,
  is_goods: 2,
  is_share: 1,
  share_scale: 3.5,
  specs_status: '1',
  packing: '袋',
  good_shelves_status: 2,
  good_service: '邮寄/上门',
  good_details: '<p>今年的</p>',
  norm: [{ id: 1, name: '五斤', price: 60 }],
}

test('changing a goods sends every field, those of another kind and hidden ones too, and no variants', () => {
  const form = formOf(millet)
  expect(requestOf(form, millet)).toMatchObject({
    good_name: '小米',
    good_price: '12.5',
    classify_one: '7',
    classify_two: ' ',
    classify_id: '111',
    brand: '2',
    is_goods: '2',
    is_share: '1',
    specs_status: '1',
    good_shelves_status: '2',
    share_scale: '3.5',
    start_time: begin,
    end_time: end,
  })
  const changed = requestOf({ ...form, goods_type: '1', specs_status: '2', share_scale: '25' }, millet)
  expect(changed).toMatchObject({ kill_price: '9.9', packing: '袋', share_scale: '10' })
  expect(changed).not.toHaveProperty('norm')
  expect(changed).not.toHaveProperty('good_details')
})

test('the times of a flash sale go as the shops read them, in seconds', () => {
  const form = { ...formOf(), start_time: '2026-12-24 08:30' }
  const { start_time, end_time } = requestOf(form)
  expect([start_time, end_time]).toEqual([new Date(2026, 11, 24, 8, 30).getTime() / 1000, ''])
})

test('a new goods with its article goes whole, and what nobody typed has its usual value', () => {
  const norms = [{ name: '五斤', price: '60', inventory: '', start_num: '' }]
  expect(publishing({ ...describedOf(), good_name: '小米' }, norms)).toMatchObject({
    good_name: '小米',
    good_stock: '无限大',
    good_shelves_status: 1,
    classify_id: '',
    goods_video: '',
    norm: [{ name: '五斤', price: '60', inventory: '无限大', start_num: 1 }],
  })
})

test('changing a goods with its article sends what holds something; pictures and the shop’s class when they are new', () => {
  const form = trackChanges(describedOf(millet))
  expect(changing(form)).toEqual({
    good_name: '小米',
    good_price: '12.5',
    good_price_unit: '元',
    good_service: '邮寄/上门',
    good_details: '<p>今年的</p>',
    goods_product_url: '',
  })
  const fresh = { good_img: 'data:image/png;base64,AA', classify_id: '112', classify_one: '1', classify_two: '11' }
  expect(changing(Object.assign(form, fresh, { good_name: '' }))).toMatchObject(fresh)
  expect(changing(form)).not.toHaveProperty('good_name')
})

test('a variant that was typed without a tap on 添加 is published, once it is complete', async () => {
  const norms = mount(NewNorms, { props: { modelValue: [] }, global: { plugins: [Vant] } })
  const [name, price, least] = norms.findAll('input')
  expect(norms.vm.finish()).toBe(true)
  await name!.setValue('五斤')
  expect(norms.vm.finish()).toBe(false)
  await price!.setValue('60')
  await least!.setValue('1')
  expect(norms.vm.finish()).toBe(true)
  expect(norms.emitted('update:modelValue')).toEqual([[[{ name: '五斤', price: '60', start_num: '1', inventory: '' }]]])
})
