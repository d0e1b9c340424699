/*
 * Checks how the product forms validate and which request params their values turn into. The
 * validation tests fill a reactive form, pass it to `useProductFields` and compare the messages.
 * The request tests start from the form values of `millet` or of a new product, change some and
 * look at what would be sent. The last test mounts the entry form for variants and follows what it
 * emits.
 */
import { mount } from '@vue/test-utils'
import Vant from 'vant'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { toast } from '@/common/feedback'
import type { MerchantProduct } from '@/records/merchantProduct'
import { trackChanges } from '@/runtime/persist'
import NewProductVariants from './NewProductVariants.vue'
import { toProductFormValues, toProductRequest } from './productFormValues'
import { toProductUpdateRequest, toNewProductRequest, toRichTextFormValues } from './richTextProduct'
import { useProductFields } from './useProductFields'

// Vitest moves this call above the imports, so the form code gets the mock too. The first test
// reads the error messages from its calls.
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))

/**
 * The order counts, because the messages are compared as a list. It's the order of the fields in
 * `useProductFields`.
 */
const alwaysRequired = ['请输入商品名', '请上传商品缩略图', '请上传商品图', '请输入商品价格', '请输入价格单位'] as const
/**
 * These fields come after the variants, so their messages follow those for flash sales and
 * preorders but precede those for the packaging.
 */
const categoriesRequired = ['请选择商品主分类', '请选择商品所属分类']

test.each([
  ['1', '2', [...alwaysRequired, ...categoriesRequired]],
  [
    '2',
    '2',
    [...alwaysRequired, '秒杀价格不能为空', '秒杀开始时间不能为空', '秒杀结束时间不能为空', ...categoriesRequired],
  ],
  ['4', '2', [...alwaysRequired, '预售价格不能为空', ...categoriesRequired]],
  [
    '6',
    '1',
    [
      ...alwaysRequired,
      ...categoriesRequired,
      ...['净含量', '保质期', '生产许可证号', '产品标准号', '类别', '包装', '规格'].map(
        (name) => `请填写商品规格${name}`,
      ),
    ],
  ],
])(
  'the form for type %s with specs_status %s asks for one missing field after the other',
  (goods_type, specs_status, expectedMessages) => {
    // A blank name, and a flash sale or preorder price of 0, count as missing.
    const invalidValues = { good_name: '  ', kill_price: '0', advance_price: '0.00' }
    // The invalid values are the same for every type. A normal product (type 1) must therefore not
    // complain about the flash sale price of 0, because that field is hidden.
    const form = reactive({ ...toProductFormValues(), goods_type, specs_status, ...invalidValues })
    const fields = useProductFields(form)
    const messages: string[] = []
    // The limit ends the loop if a field stays invalid whatever is entered. The comparison below
    // then fails instead of the test hanging.
    while (!fields.check() && messages.length < 20) {
      // The first field with an error is the one to fill in. The main category has two names, of
      // which `at(-1)` picks `classify_two`.
      const [invalidField] = [fields.fieldsBeforeVariants, fields.fieldsAfterVariants].flatMap(({ errors }) => [
        ...errors.value.keys(),
      ])
      messages.push(vi.mocked(toast).mock.lastCall![0])
      // The values increase, because a flash sale must end after it has started.
      Object.assign(form, { [[invalidField!.name].flat().at(-1)!]: String(10 + messages.length) })
    }
    expect(messages).toEqual(expectedMessages)
  },
)

/**
 * Neither time falls on a full minute: they are 40 and 39 seconds past it. The form drops these
 * seconds, so the test below only passes if unchanged times are sent as they were saved.
 */
const startTime = 1798000000
const endTime = 1798043199
/**
 * A flash sale with variants and a main category without a subcategory. It mixes numbers and
 * strings, which the form values must all turn into strings.
 */
const millet: MerchantProduct = {
  id: 2103,
  good_name: '小米',
  goods_type: 2,
  good_img: '/pic/millet.svg',
  good_img_thumbnail: '/pic/millet.svg',
  good_price: 12.5,
  good_price_unit: '元',
  kill_price: 9.9,
  start_time: startTime,
  end_time: endTime,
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

test('editing a product sends all fields, even hidden ones, but no variants', () => {
  const form = toProductFormValues(millet)
  expect(toProductRequest(form, millet)).toMatchObject({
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
    start_time: startTime,
    end_time: endTime,
  })
  // The new type hides the flash sale price and the new `specs_status` hides the packaging, yet
  // both values are still sent. A share of 25 is cut to 10.
  const changedRequest = toProductRequest({ ...form, goods_type: '1', specs_status: '2', share_scale: '25' }, millet)
  expect(changedRequest).toMatchObject({ kill_price: '9.9', packing: '袋', share_scale: '10' })
  expect(changedRequest).not.toHaveProperty('norm')
  expect(changedRequest).not.toHaveProperty('good_details')
})

test('the times of a flash sale are sent in Unix seconds', () => {
  const form = { ...toProductFormValues(), start_time: '2026-12-24 08:30' }
  const { start_time, end_time } = toProductRequest(form)
  // `new Date` counts months from 0, so 11 is December, and uses the time zone of the process. The
  // end was never entered and stays an empty string.
  expect([start_time, end_time]).toEqual([new Date(2026, 11, 24, 8, 30).getTime() / 1000, ''])
})

test('refuses a flash sale that ends before it starts', () => {
  const times = { start_time: '2026-12-24 18:00', end_time: '2026-12-24 02:00' }
  const { fieldsBeforeVariants } = useProductFields(reactive({ ...toProductFormValues(millet), ...times }))
  expect(fieldsBeforeVariants.markErrors('end_time')).toBe('秒杀结束时间必须晚于开始时间')
})

test('publishing a product sends all fields, with default values for empty ones', () => {
  const variants = [{ name: '五斤', price: '60', inventory: '', start_num: '' }]
  expect(toNewProductRequest({ ...toRichTextFormValues(), good_name: '小米' }, variants)).toMatchObject({
    good_name: '小米',
    good_stock: '无限大',
    good_shelves_status: 1,
    classify_id: '',
    goods_video: '',
    norm: [{ name: '五斤', price: '60', inventory: '无限大', start_num: 1 }],
  })
})

test('editing a product with a description only sends the link to its origin and the changed fields that aren’t empty', () => {
  // Tracking must start before the values are assigned, or the request would find no changes. The
  // emptied name is a change too, but is left out because it's empty.
  const form = trackChanges(toRichTextFormValues(millet))
  const newValues = { good_img: 'data:image/png;base64,AA', classify_id: '112', classify_one: '1', classify_two: '11' }
  Object.assign(form, newValues, { good_name: '' })
  expect(toProductUpdateRequest(form)).toEqual({ ...newValues, goods_product_url: '' })
})

test('publishing includes a variant that was entered without tapping 添加, as soon as it is complete', async () => {
  const newVariants = mount(NewProductVariants, { props: { modelValue: [] }, global: { plugins: [Vant] } })
  // The inputs are found by position, so this depends on their order in the component.
  const [nameInput, priceInput, minQuantityInput] = newVariants.findAll('input')
  expect(newVariants.vm.addVariantIfEntered()).toBe(true)
  await nameInput!.setValue('五斤')
  expect(newVariants.vm.addVariantIfEntered()).toBe(false)
  await priceInput!.setValue('60')
  await minQuantityInput!.setValue('1')
  expect(newVariants.vm.addVariantIfEntered()).toBe(true)
  // There is just one event, so the first two calls added nothing. The empty inventory stays empty
  // here; `toNewProductRequest` replaces it later.
  expect(newVariants.emitted('update:modelValue')).toEqual([
    [[{ name: '五斤', price: '60', start_num: '1', inventory: '' }]],
  ])
})
