/*
 * Describes the fields of the product form: labels, choices, when a field is shown and what makes
 * it invalid. Small helper functions create the kinds of fields that occur repeatedly, and
 * `useFormFields` turns the two lists into form parts that share the same `form` object.
 * Conditions such as `showIf` are functions that read `form` when called, so they follow the
 * merchant's choices. The returned `check` and `countMissing` treat both parts as one form.
 */
import { isNotBlank, isPositiveAmount } from '@/common/checks'
import { parseLocalTime } from '@/common/time'
import { getEndOfDayAfterTomorrow } from '@/common/today'
import type { FormField } from '@/components/form/fieldTypes'
import { loadBusinessCategories } from '@/components/form/loadBusinessCategories'
import { checkForms, useFormFields } from '@/components/form/useFormFields'
import type { MerchantProduct } from '@/records/merchantProduct'
import { joinCategoryNames } from '../joinCategoryNames'
import { addCategoryButton, loadBrandChoices, loadShopCategoryChoices, toNumberedChoices } from './productChoices'
import type { ProductFormValues } from './productFormValues'

/**
 * Names of single values. The main category isn't created with the helpers below, because its
 * field sets two values at once.
 */
type FieldName = Extract<keyof ProductFormValues, string>
type ProductField = FormField<ProductFormValues>

/**
 * The order must not change: the numbers in `productTypes` are positions in this list, starting at
 * 1. For example, 秒杀商品 is second and has the type 2.
 */
const productTypeLabels = ['普通商品', '秒杀商品', '分销有利', '预售商品', '团购产品', '每日推荐', '精选好礼']
/** Values of `goods_type` for product types with additional form fields. */
const productTypes = { flashSale: 2, preorder: 4, dailyPick: 6 }

/** Creates the choices of a yes/no field. "Yes" has the value 1. "No" has the value 2, or 0 for a few fields. */
const createYesNoChoices = (yesLabel: string, noLabel: string, noValue: '0' | '2' = '2') => [
  { text: yesLabel, value: '1' },
  { text: noLabel, value: noValue },
]

/**
 * Creates the fields of the product form in two parts, because the variants of a new product are entered between them.
 * When editing a product, pass the saved `product`.
 */
export function useProductFields(form: ProductFormValues, product?: MerchantProduct) {
  /** Returns a `showIf` function for fields that only products of this type have. */
  const createTypeCheck = (type: number) => () => Number(form.goods_type) === type

  // The message also decides about the check. With a message, a text of only spaces counts as
  // missing; without one, the field is optional and isn't checked.
  const createTextField = (
    name: FieldName,
    label: string,
    requiredMessage?: string,
    placeholder = label,
  ): ProductField => ({
    name,
    label,
    placeholder,
    required: requiredMessage,
    check: requiredMessage ? isNotBlank : undefined,
  })
  // Doesn't check the amount itself. Fields for which 0 makes no sense, such as the flash sale
  // price, add `isPositiveAmount` to the result.
  const createPriceField = (
    name: FieldName,
    label: string,
    requiredMessage?: string,
    placeholder = label,
  ): ProductField => ({
    name,
    label,
    placeholder,
    required: requiredMessage,
    kind: 'money',
    unit: '元',
  })
  // `check` returns true or an error message. Both time fields are mandatory, but only flash sales
  // have them, so other product types can be saved without times.
  const createFlashSaleTimeField = (
    name: FieldName,
    label: string,
    check?: (time: string) => true | string,
  ): ProductField => ({
    name,
    label,
    placeholder: label,
    required: `${label}不能为空`,
    check,
    showIf: createTypeCheck(productTypes.flashSale),
    kind: 'dateTime',
    // A function, so that the earliest time can be the current one whenever it's asked for, not
    // the time when the form was created.
    minDate: () => new Date(),
    maxDate: getEndOfDayAfterTomorrow,
    // Open the picker for the end time at the sale's start time, because sales often end on the day they start.
    initialDate: () => (form.start_time ? parseLocalTime(form.start_time) : undefined),
  })
  // The label is also part of the messages: 净含量 gives 请填写商品规格净含量 as the error and 请输入净含量 as the
  // placeholder.
  const createPackagingField = (name: FieldName, label: string): ProductField => ({
    ...createTextField(name, label, `请填写商品规格${label}`, `请输入${label}`),
    // Compares with a string, because form values are strings even if the server sent a number.
    // While the fields are hidden, nobody is asked to fill them in, but `toProductRequest` still
    // sends their values.
    showIf: () => form.specs_status === '1',
  })

  // The order of the fields is also the order in which missing ones are reported. The end of a
  // flash sale is compared with the start as text, which works because both have the format
  // 2026-12-24 18:00, with the largest unit first and leading zeros. An end at 02:00 on the same
  // day is refused, and so is an end equal to the start.
  const fieldsBeforeVariants = useFormFields(form, [
    '商品',
    createTextField('good_name', '商品名称', '请输入商品名'),
    {
      name: 'goods_type',
      label: '商品类型',
      kind: 'choice',
      choices: toNumberedChoices(productTypeLabels),
      markRequired: true,
    },
    '图片',
    { name: 'good_img_thumbnail', label: '商品缩略图', kind: 'picture', required: '请上传商品缩略图' },
    { name: 'good_img', label: '商品图片', kind: 'picture', required: '请上传商品图' },
    { name: 'goods_video', label: '商品视频', kind: 'video' },
    product?.norm?.length ? '价格和库存\n这件商品有规格，平时按各规格的价格卖' : '价格和库存',
    createPriceField('good_price', '商品价格', '请输入商品价格'),
    createTextField('good_price_unit', '价格单位', '请输入价格单位', '商品价格单位'),
    createPriceField('activity_price', '活动价格'),
    {
      ...createPriceField('kill_price', '秒杀价格', '秒杀价格不能为空', '活动价格'),
      check: isPositiveAmount,
      showIf: createTypeCheck(productTypes.flashSale),
    },
    createFlashSaleTimeField('start_time', '秒杀开始时间'),
    // For a sale that ends after midnight, merchants may forget to choose the next day.
    createFlashSaleTimeField(
      'end_time',
      '秒杀结束时间',
      (endTime) => endTime > form.start_time || '秒杀结束时间必须晚于开始时间',
    ),
    {
      ...createPriceField('advance_price', '预售价格', '预售价格不能为空', '活动价格'),
      check: isPositiveAmount,
      showIf: createTypeCheck(productTypes.preorder),
    },
    createTextField('good_stock', '商品库存', undefined, '不填为无限大'),
  ])

  // Fields with `markRequired` have no error message, because `toProductFormValues` gives them a
  // value from the beginning. "No" must have the same value here as there: 0 for `is_share`, 2 for
  // the others. The share isn't limited here either; `toProductRequest` reduces anything above 10
  // to 10.
  const fieldsAfterVariants = useFormFields(form, [
    '排序和简介',
    {
      name: 'jingxuan_sort',
      label: '精选好货权重',
      kind: 'number',
      placeholder: '数字越大越前',
      showIf: createTypeCheck(productTypes.dailyPick),
    },
    { name: 'sort', label: '权重排序', kind: 'number', placeholder: '权重排序' },
    { name: 'good_introduce', label: '商品简介', kind: 'textarea', placeholder: '请输入商品简介' },
    '分类',
    {
      name: ['classify_one', 'classify_two'],
      label: '商品主分类',
      kind: 'choice',
      choices: loadBusinessCategories,
      fallbackLabel: joinCategoryNames(product?.classify_one, product?.classify_two),
      placeholder: '请选择主分类',
      required: '请选择商品主分类',
    },
    {
      name: 'classify_id',
      label: '商品分类',
      kind: 'choice',
      choices: loadShopCategoryChoices,
      addButton: addCategoryButton,
      fallbackLabel: joinCategoryNames(product?.classify),
      placeholder: '先在“分类管理”添加再来选择',
      required: '请选择商品所属分类',
    },
    { name: 'brand', label: '品牌分类', kind: 'choice', choices: loadBrandChoices, placeholder: '请选择品牌分类' },
    '销售',
    {
      name: 'is_goods',
      label: '是否商品',
      kind: 'choice',
      choices: createYesNoChoices('是', '否'),
      markRequired: true,
    },
    {
      name: 'is_share',
      label: '是否分销',
      kind: 'choice',
      choices: createYesNoChoices('是', '否', '0'),
      markRequired: true,
    },
    { name: 'share_scale', label: '分销金额', kind: 'number', placeholder: '输入范围为 1--10 单位%', unit: '%' },
    '规格参数',
    { name: 'specs_status', label: '规格参数', kind: 'choice', choices: createYesNoChoices('开启', '关闭') },
    createPackagingField('net_content', '净含量'),
    createPackagingField('quality_time', '保质期'),
    createPackagingField('production_license', '生产许可证号'),
    createPackagingField('product_number', '产品标准号'),
    createPackagingField('category', '类别'),
    createPackagingField('packing', '包装'),
    createPackagingField('specs', '规格'),
    '',
    {
      name: 'good_shelves_status',
      label: '上架状态',
      kind: 'choice',
      choices: createYesNoChoices('上架', '下架'),
      markRequired: true,
    },
  ])

  // The parts are returned separately so that the variants can be placed between them.
  return {
    fieldsBeforeVariants,
    fieldsAfterVariants,
    // Keep this order, so that the merchant is led through the form from top to bottom.
    check: () => checkForms(fieldsBeforeVariants, fieldsAfterVariants),
    countMissing: () => fieldsBeforeVariants.countMissing() + fieldsAfterVariants.countMissing(),
  }
}
