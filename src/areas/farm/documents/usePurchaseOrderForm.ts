/*
 * Holds the state of a new purchase order and describes the inputs that edit it. Two groups of
 * fields, one for the order and one for delivery times, write to the same reactive form, while
 * chip numbers live in a separate persisted list. Some choices also fill a second property with
 * the chosen text, so that the request carries both. The request parameters are put together from
 * the form and the chip list only when the caller asks for them.
 */
import { reactive } from 'vue'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { parseLocalTime } from '@/common/time'
import { getVehicleFields } from '@/components/form/getVehicleFields'
import { useFormFields } from '@/components/form/useFormFields'
import { freightPaymentTerms } from '@/records/vehicles'
import { persist } from '@/runtime/persist'
import { createAgreementFields, createProductFields, emptyDocument, supplierFields } from './documentFields'

/** All parameters that the server expects. Those without a field in the form are sent empty. */
const emptyOrder = {
  ...emptyDocument,
  car: '',
  peizhi: '',
  xiangchang: '',
  zaizhong: '',
  zaifang: '',
  wuliu_mer_name: '',
  wuliu_mer_id: '' as string | number,
  fahuo_timea: '',
  daohuo_time: '',
  xiehuoshijian: '',
  caigou_typp: '',
  caigou_descc: '',
  caigou_good_img_thumbnail: '',
  caigou_need_xinpian: '',
  caigou_need_xinpians: '',
  caigou_postage: '',
  caigou_pay_type: '',
  jishufei: '',
}

/**
 * The type follows `emptyOrder`, so a parameter added there is also part of the form and the
 * request. The optional property is absent from `emptyOrder`, so the request lacks it until a chip
 * type is chosen.
 */
type PurchaseOrder = typeof emptyOrder & {
  /** Name of the chosen type of cattle chip, such as 高精 ("high precision"). Missing until the user chooses one. */
  caigou_niu_need_xinpians?: string
}

/** Provides the form for creating a purchase order. The server checks for missing fields. */
export function usePurchaseOrderForm() {
  // Copying keeps the shared `emptyOrder` unchanged, so each call starts with empty values again.
  const form = reactive<PurchaseOrder>({ ...emptyOrder })
  const chipNumbers = persist(reactive<string[]>([]))

  // Returns false if the request fails, which stays distinct from the empty list of a successful
  // reply without companies.
  async function loadLogisticsCompanies() {
    const { code, data: companies } = await api.cattel.wuliumer({})
    if (code !== 1) return false
    return arrayOrEmpty(companies).map(({ id = '', merchant_name }) => ({ value: id, text: toText(merchant_name) }))
  }

  const orderFields = useFormFields(form, [
    ...createAgreementFields('本订单'),
    '双方',
    { name: 'merchant_name', label: '甲方(需求方)', locked: true, placeholder: '请输入甲方(需求方)' },
    { name: 'merchant_user', label: '甲方制表人', locked: true, placeholder: '请输入甲方制表人' },
    { name: 'merchant_user_phone', label: '甲方电话', locked: true },
    ...supplierFields,
    ...createProductFields(
      { name: 'shuliang', label: '预计数量(单位)', markRequired: true, placeholder: '输入预计数量和单位' },
      { name: 'jine', label: '预估货物总金额(元)', markRequired: true, placeholder: '请输入预估货物总金额' },
    ),
    '地点',
    {
      name: ['fahuo_province', 'fahuo_city', 'fahuo_area'],
      label: '乙方发货地点',
      kind: 'region',
      markRequired: true,
      placeholder: '请选择乙方发货地点',
      separator: '',
      // Joins the chosen names without a separator, so 河北省, 石家庄市 and 长安区 become 河北省石家庄市长安区. The
      // detailed address is not included, because it has its own field, `fahuo_detail`.
      onChoose: (...names) => (form.fahuodidian = names.join('')),
    },
    {
      name: 'fahuo_detail',
      label: '乙方发货详细地点',
      kind: 'textarea',
      markRequired: true,
      placeholder: '请输入乙方发货详细地点',
    },
    {
      name: ['shouhuo_province', 'shouhuo_city', 'shouhuo_area'],
      label: '甲方指定到岸地点',
      kind: 'region',
      markRequired: true,
      placeholder: '请选择甲方指定到岸地点',
      separator: '',
      onChoose: (...names) => (form.shouhuodidian = names.join('')),
    },
    {
      name: 'shouhuo_detail',
      label: '甲方指定到岸详细地点',
      kind: 'textarea',
      markRequired: true,
      placeholder: '请输入甲方指定到岸详细地点',
    },
    '车辆和物流',
    ...getVehicleFields(form),
    {
      name: 'wuliu_mer_id',
      label: '物流公司',
      kind: 'choice',
      markRequired: true,
      placeholder: '请选择物流公司',
      choices: loadLogisticsCompanies,
      // The field itself is bound to the company's ID. Its name has to be copied here, or the
      // request would contain an ID without the matching name.
      onChoose: ({ text }) => (form.wuliu_mer_name = text),
    },
    '包装',
    { name: 'caigou_typp', label: '品牌', placeholder: '请输入品牌' },
    { name: 'caigou_descc', label: '货物包装', placeholder: '请输入货物包装' },
    {
      name: 'caigou_good_img_thumbnail',
      label: '货物图片',
      kind: 'picture',
      permissionReason: '上传货物图片',
      mentionSettings: true,
    },
    '费用和芯片',
    {
      name: 'caigou_need_xinpian',
      label: '溯源芯片类型',
      kind: 'choice',
      placeholder: '请选择溯源芯片类型',
      choices: [
        { text: '普通', value: '0' },
        { text: '高精', value: '1' },
      ],
      // Keeps the label next to the code: choosing 高精 means code 1 in `caigou_need_xinpian` and
      // the text 高精 in this property.
      onChoose: ({ text }) => (form.caigou_niu_need_xinpians = text),
    },
    { name: 'jishufei', label: '技术服务费', markRequired: true, placeholder: '请输入技术服务费' },
    { name: 'caigou_postage', label: '预估运费(元)', markRequired: true, placeholder: '请输入预估运费(元)' },
    {
      name: 'caigou_pay_type',
      label: '运费支付方式',
      kind: 'choice',
      placeholder: '请选择运费支付方式',
      choices: freightPaymentTerms,
    },
  ])

  // These fields are separate from `orderFields` but edit the same form, so `getRequestParams`
  // includes their values without any merging.
  const deliveryFields = useFormFields(form, [
    {
      name: 'fahuo_timea',
      label: '预估发货时间',
      kind: 'dateTime',
      markRequired: true,
      placeholder: '请选择预估发货时间',
    },
    {
      name: 'daohuo_time',
      label: '预估到货时间',
      kind: 'dateTime',
      markRequired: true,
      placeholder: '请选择预估到货时间',
      // Being a function, this reads the dispatch time when it is called rather than when the form
      // is set up. An empty dispatch time gives undefined, so `parseLocalTime` never receives an
      // empty string.
      initialDate: () => (form.fahuo_timea ? parseLocalTime(form.fahuo_timea) : undefined),
    },
    {
      name: 'xiehuoshijian',
      label: '等待卸货最长时间',
      kind: 'choice',
      placeholder: '请选择等待卸货最长时间',
      choices: ['1天', '2天', '3天', '4天'],
    },
  ])
  /** Returns the request parameters. `caigou_niu_erbiao` means "ear tags", but contains chip numbers. */
  const getRequestParams = () => ({ ...form, caigou_niu_erbiao: chipNumbers.join('|') })
  // `form` and `chipNumbers` are live, but `getRequestParams` returns a snapshot, so call it when
  // submitting: later edits don't reach an object that it has already returned. The chip numbers
  // A1 and B2 become "A1|B2", and an empty list becomes an empty string.
  return { form, chipNumbers, orderFields, deliveryFields, getRequestParams }
}
