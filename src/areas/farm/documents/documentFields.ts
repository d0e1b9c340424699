import type { FormEntry, FormField } from '@/components/form/fieldTypes'

/** Initial values of the fields that purchase orders and delivery receipts have in common. */
export const emptyDocument = {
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

type DocumentField = FormField<typeof emptyDocument>
type DocumentEntries = FormEntry<typeof emptyDocument>[]

/**
 * Creates the form fields about the agreement. `selfReference` is how the document refers to itself, such as 本订单
 * ("this order").
 */
export const createAgreementFields = (selfReference: string): DocumentEntries => [
  '协议',
  { name: 'wenjian_name', label: '协议名称', markRequired: true, placeholder: '请输入协议名称' },
  { name: 'hetong_name', label: '协议编号', markRequired: true, placeholder: '请输入协议编号' },
  {
    name: 'hetong_num',
    label: `${selfReference}对应纸质版编号`,
    markRequired: true,
    placeholder: '请输入本订单对应纸质版编号',
  },
]

export const supplierFields: DocumentEntries = [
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

/** Creates the form fields about the product. Only purchase orders have a field for the total price. */
export const createProductFields = (quantityField: DocumentField, totalPriceField?: DocumentField): DocumentEntries => [
  '货物',
  { name: 'pinming', label: '品种', markRequired: true, placeholder: '请输入品种' },
  { name: 'guige', label: '重量范围(公斤/单位)', markRequired: true, placeholder: '请输入重量范围' },
  quantityField,
  { name: 'junjia', label: '单价(元/公斤)', markRequired: true, placeholder: '请输入单价' },
  { name: 'all_weight', label: '总重量(单位)', markRequired: true, placeholder: '请输入总重量' },
  ...(totalPriceField ? [totalPriceField] : []),
  { name: 'yuji_jine', label: '预付款金额(元)', placeholder: '请输入预付款金额' },
  { name: 'first_price', label: '第一期货款(元)', placeholder: '请输入第一期货款' },
]
