/*
 * Builds the rows of the full product form in two groups, with room between them for the variants.
 * Both groups work on the same form object, so the kind chosen in the first decides whether a row
 * in the second appears. Small helpers make rows of one sort, and conditions are functions that
 * read the form when called. The caller gets both groups along with one check and one count that
 * span them.
 */
import { isFilled, isMoney } from '@/common/checks'
import { loadBusinessCategories } from '@/components/form/loadBusinessCategories'
import { checkForms, useFormFields } from '@/components/form/useFormFields'
import type { FormField } from '@/components/form/fieldTypes'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'
import { addClass, brands, numbered, ownClasses } from './choices'
import { classNames } from '../classNames'
import type { ProductForm } from './product'

/**
 * Limits the helpers to real keys of the form, so a misspelt field name fails to compile.
 */
type Name = Extract<keyof ProductForm, string>

/** The server's numbers of the kinds that have rows of their own. */
const [flashSale, ahead, ofTheDay] = [2, 4, 6]
/**
 * Order matters: `numbered` gives each kind its place from 1, so '秒杀商品' is 2, '预售商品' 4 and '每日推荐'
 * 6, matching the constants above. Add new kinds at the end.
 */
const kinds = ['普通商品', '秒杀商品', '分销有利', '预售商品', '团购产品', '每日推荐', '精选好礼']

/**
 * Values are text because `formOf` holds these flags as text. `is_share` passes its own values, as
 * its "no" is '0' and not '2'.
 */
const pair = (one: string, other: string, values = ['1', '2']) => [
  { text: one, value: values[0]! },
  { text: other, value: values[1]! },
]

/** What is asked for before the variants of a goods, and after them; by the kind of goods, some rows more. */
export function productFields(form: ProductForm, goods?: MerchantGoodsRecord) {
  // Returns a function, so the kind is read anew at each call. `Number` lets the form's initial
  // '2' match as well as the 2 that a choice carries.
  const isKind = (kind: number) => () => Number(form.goods_type) === kind
  const text = (name: Name, label: string, ask?: string, hint = label): FormField<ProductForm> => ({
    name,
    label,
    placeholder: hint,
    required: ask,
    check: ask ? isFilled : undefined,
  })
  // Sets no check of its own; the flash sale and advance prices add `isMoney` where they use it.
  const money = (name: Name, label: string, ask?: string, hint = label): FormField<ProductForm> => ({
    name,
    label,
    placeholder: hint,
    required: ask,
    kind: 'money',
    unit: '元',
  })
  // The range is fixed when the fields are built. Hour 71 rolls over from today's midnight by two
  // days and 23 hours, so on the 1st the latest time is 23:59 on the 3rd.
  const time = (name: Name, label: string): FormField<ProductForm> => ({
    name,
    label,
    placeholder: label,
    required: `${label}不能为空`,
    when: isKind(flashSale),
    kind: 'dateTime',
    minDate: new Date(),
    maxDate: new Date(new Date().setHours(71, 59)),
  })
  // Passing a message to `text` also turns on its `isFilled` check, so these rows are mandatory
  // whenever they apply.
  const label = (name: Name, label: string): FormField<ProductForm> => ({
    ...text(name, label, `请填写商品规格${label}`, `请输入${label}`),
    // Strict comparison with text: it relies on `pair` and `formOf` both giving '1' for switched
    // on.
    when: () => form.specs_status === '1',
  })

  // A row whose helper gets no message, such as the activity price or the stock, may stay empty.
  const first = useFormFields(form, [
    '商品',
    text('good_name', '商品名称', '请输入商品名'),
    { name: 'goods_type', label: '商品类型', kind: 'choice', choices: numbered(kinds), markRequired: true },
    '图片',
    { name: 'good_img_thumbnail', label: '商品缩略图', kind: 'picture', required: '请上传商品缩略图' },
    { name: 'good_img', label: '商品图片', kind: 'picture', required: '请上传商品图' },
    { name: 'goods_video', label: '商品视频', kind: 'video' },
    '价格和库存',
    money('good_price', '商品价格', '请输入商品价格'),
    text('good_price_unit', '价格单位', '请输入价格单位', '商品价格单位'),
    money('activity_price', '活动价格'),
    { ...money('kill_price', '秒杀价格', '秒杀价格不能为空', '活动价格'), check: isMoney, when: isKind(flashSale) },
    time('start_time', '秒杀开始时间'),
    time('end_time', '秒杀结束时间'),
    { ...money('advance_price', '预售价格', '预售价格不能为空', '活动价格'), check: isMoney, when: isKind(ahead) },
    text('good_stock', '商品库存', undefined, '不填为无限大'),
  ])

  // Starts with the weight that applies to kind 6 alone; the general `sort` applies to every kind.
  const rest = useFormFields(form, [
    '排序和简介',
    {
      name: 'jingxuan_sort',
      label: '精选好货权重',
      kind: 'number',
      placeholder: '数字越大越前',
      when: isKind(ofTheDay),
    },
    { name: 'sort', label: '权重排序', kind: 'number', placeholder: '权重排序' },
    { name: 'good_introduce', label: '商品简介', kind: 'textarea', placeholder: '请输入商品简介' },
    '分类',
    {
      name: ['classify_one', 'classify_two'],
      label: '商品主分类',
      kind: 'choice',
      choices: loadBusinessCategories,
      fallbackLabel: classNames(goods?.classify_one, goods?.classify_two),
      placeholder: '请选择主分类',
      required: '请选择商品主分类',
    },
    {
      name: 'classify_id',
      label: '商品分类',
      kind: 'choice',
      choices: ownClasses,
      add: addClass,
      fallbackLabel: classNames(goods?.classify),
      placeholder: '先在“分类管理”添加再来选择',
      required: '请选择商品所属分类',
    },
    { name: 'brand', label: '品牌分类', kind: 'choice', choices: brands, placeholder: '请选择品牌分类' },
    '销售',
    { name: 'is_goods', label: '是否商品', kind: 'choice', choices: pair('是', '否'), markRequired: true },
    { name: 'is_share', label: '是否分销', kind: 'choice', choices: pair('是', '否', ['1', '0']), markRequired: true },
    { name: 'share_scale', label: '分销金额', kind: 'number', placeholder: '输入范围为 1--10 单位%' },
    '规格参数',
    { name: 'specs_status', label: '规格参数', kind: 'choice', choices: pair('开启', '关闭') },
    label('net_content', '净含量'),
    label('quality_time', '保质期'),
    label('production_license', '生产许可证号'),
    label('product_number', '产品标准号'),
    label('category', '类别'),
    label('packing', '包装'),
    label('specs', '规格'),
    '',
    {
      name: 'good_shelves_status',
      label: '上架状态',
      kind: 'choice',
      choices: pair('上架', '下架'),
      markRequired: true,
    },
  ])

  return {
    first,
    rest,
    // Takes both groups, since a check of one would let gaps in the other through.
    check: () => checkForms(first, rest),
    // Adds up both groups: two missing above the variants and one below give 3.
    missing: () => first.countMissing() + rest.countMissing(),
  }
}
