/*
 * Keeps the blank values and the form rows that documents between two firms share. A form spreads
 * `agreed` into its own values and these rows into its own list, adding what is particular to its
 * kind. The rows hold no values; each one points by its `name` to a key of `agreed`, so a key has
 * to be renamed in both places.
 */
import type { FormEntry, FormField } from '@/components/form/fieldTypes'

/** What every document between two firms says, before anybody has typed it. */
export const agreed = {
  wenjian_name: '',
  hetong_name: '',
  hetong_num: '',
  merchant_id: '',
  merchant_name: '',
  merchant_user: '',
  merchant_user_phone: '',
  yifang_name: '',
  yifang_user: '',
  yifang_phone: '',
  shouhuodidian: '',
  shouhuo_province: '',
  shouhuo_city: '',
  shouhuo_area: '',
  shouhuo_detail: '',
  fahuodidian: '',
  fahuo_province: '',
  fahuo_city: '',
  fahuo_area: '',
  fahuo_detail: '',
  pinming: '',
  guige: '',
  shuliang: '',
  junjia: '',
  all_weight: '',
  jine: '',
  yuji_jine: '',
  first_price: '',
  jiaohuoriqi: '',
}

type Row = FormField<typeof agreed>
/**
 * Besides fields, a list may hold plain strings such as '协议', which stand before the fields that
 * they belong to.
 */
type Rows = FormEntry<typeof agreed>[]

/** `paper` is what the document calls itself. */
export const agreementRows = (paper: string): Rows => [
  '协议',
  { name: 'wenjian_name', label: '协议名称', markRequired: true, placeholder: '请输入协议名称' },
  { name: 'hetong_name', label: '协议编号', markRequired: true, placeholder: '请输入协议编号' },
  {
    name: 'hetong_num',
    label: `${paper}对应纸质版编号`,
    markRequired: true,
    placeholder: '请输入本订单对应纸质版编号',
  },
]

/**
 * A constant, since nothing in it depends on the document. Unlike the other two lists it starts
 * without a string of its own, so the form decides what goes before it: the letter puts '双方' and
 * the rows of party A there.
 */
export const supplierRows: Rows = [
  {
    name: 'yifang_name',
    label: '乙方(供应方)',
    kind: 'textarea',
    markRequired: true,
    placeholder: '请输入乙方(供应方)',
  },
  { name: 'yifang_user', label: '乙方确认人', markRequired: true, placeholder: '请输入乙方确认人' },
  { name: 'yifang_phone', label: '乙方电话', markRequired: true, placeholder: '请输入乙方电话' },
]

/** How many there are is asked for in the document's own words; an order also says what they will come to. */
export const goodsRows = (howMany: Row, ...sum: Row[]): Rows => [
  '货物',
  { name: 'pinming', label: '品种', markRequired: true, placeholder: '请输入品种' },
  { name: 'guige', label: '重量范围(公斤/单位)', markRequired: true, placeholder: '请输入重量范围' },
  howMany,
  { name: 'junjia', label: '单价(元/公斤)', markRequired: true, placeholder: '请输入单价' },
  { name: 'all_weight', label: '总重量(单位)', markRequired: true, placeholder: '请输入总重量' },
  ...sum,
  { name: 'yuji_jine', label: '预付款金额(元)', placeholder: '请输入预付款金额' },
  { name: 'first_price', label: '第一期货款(元)', placeholder: '请输入第一期货款' },
]
