/*
 * Holds the values of a new freight order and describes the fields for entering them. Both work on
 * one reactive object: the fields are created with it, some callbacks read or write it, and
 * `clearForm` resets it in place. The contracts come from the server, through the loader that the
 * contract field gets as its `choices`.
 */
import { reactive } from 'vue'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { parseLocalTime } from '@/common/time'
import { getStartOfToday } from '@/common/today'
import { getVehicleFields } from '@/components/form/getVehicleFields'
import { useFormFields } from '@/components/form/useFormFields'
import { freightPaymentTerms } from '@/records/vehicles'

/** All fields that the server expects. Those that the form doesn't show stay empty. */
const emptyForm = {
  caigou_id: 0,
  send_address: '',
  merchant_user_name: '',
  merchant_user_phone: '',
  get_user_address: '',
  get_user_name: '',
  get_user_phone: '',
  car: '',
  peizhi: '',
  xiangchang: '',
  zaifang: '',
  zaizhong: '',
  goods_name: '',
  typp: '',
  goods_num: '',
  order_num: '',
  order_num_descc: '',
  order_num_money: '',
  descc: '',
  good_img_thumbnail: '',
  contarct_id: '' as string | number,
  contarct_title: '',
  need_xinpian: '',
  need_xinpians: '',
  fahuo_timea: '',
  daohuo_time: '',
  xiehuoshijian: '',
  postage: '',
  pay_type: '',
  wuliuyunshu: '',
  wuliuyunshu_tel: '',
  beizhu: '',
  jishufei: '',
}

/** Loads the merchant's contracts as choices for a form field. If the server returns an error, there are no choices. */
async function loadFreightContractChoices() {
  // An error reply leads to an empty list, but a rejected request also rejects this function's
  // promise.
  const reply = await api.door.getUserHt()
  const isSuccess = reply.code === 1
  const contracts = isSuccess ? arrayOrEmpty(reply.data) : []
  return contracts.map(({ id = '', title }) => ({ value: id, text: toText(title) }))
}

/** Returns the form for a new freight order: its values, its fields, and a function that clears it. */
export function useFreightForm() {
  // Copy the values, so that input doesn't change `emptyForm`, which `clearForm` needs later. A
  // shallow copy is enough, because all values are strings or numbers.
  const form = reactive({ ...emptyForm })

  const fields = useFormFields(form, [
    '车辆要求',
    ...getVehicleFields(form),
    '货物信息',
    { name: 'goods_name', label: '货物名称', markRequired: true, placeholder: '请输入货物名称' },
    { name: 'typp', label: '托运品牌', placeholder: '请输入托运品牌(选填)' },
    { name: 'goods_num', label: '货物数量', placeholder: '请输入货物数量(选填)' },
    { name: 'order_num', label: '内部编号', placeholder: '请输入内部编号(选填)' },
    { name: 'order_num_money', label: '保价金额', placeholder: '请输入保价金额(选填)' },
    { name: 'descc', label: '货物包装', placeholder: '请输入货物包装' },
    {
      name: 'good_img_thumbnail',
      label: '货物图片',
      kind: 'picture',
      permissionReason: '上传货物图片',
      mentionSettings: true,
    },
    {
      name: 'contarct_id',
      label: '合同',
      kind: 'choice',
      placeholder: '请选择合同',
      choices: loadFreightContractChoices,
      // The order contains both the ID and the title of the contract. The choice's value is the
      // ID, so copy the title here. Code that sets `contarct_id` in another way has to set the
      // title as well.
      onChoose: ({ text }) => (form.contarct_title = text),
    },
    {
      name: 'fahuo_timea',
      label: '装货时间',
      kind: 'dateTime',
      markRequired: true,
      placeholder: '请选择装货时间',
      minDate: getStartOfToday,
    },
    {
      name: 'daohuo_time',
      label: '要求到货时间',
      kind: 'dateTime',
      markRequired: true,
      placeholder: '请选择要求到货时间',
      minDate: getStartOfToday,
      // Start at the loading time, if there is one, because the goods arrive after it. This is a
      // function, so that it reads the current loading time and not the empty one from when the
      // form was created. An empty time isn't parsed.
      initialDate: () => (form.fahuo_timea ? parseLocalTime(form.fahuo_timea) : undefined),
    },
    {
      name: 'xiehuoshijian',
      label: '等待卸货最长时间',
      kind: 'choice',
      placeholder: '请选择等待卸货最长时间',
      choices: ['1天', '2天', '3天'],
    },
    { name: 'jishufei', label: '技术服务费', kind: 'money', markRequired: true, placeholder: '请输入技术服务费' },
    { name: 'postage', label: '运费金额', kind: 'money', markRequired: true, placeholder: '请输入运费金额' },
    {
      name: 'pay_type',
      label: '运费支付方式',
      kind: 'choice',
      placeholder: '请选择运费支付方式',
      choices: freightPaymentTerms,
    },
    // This row also contains a button for the phone's address book, so keep the placeholder short.
    { name: 'wuliuyunshu', label: '推荐司机姓名', placeholder: '选填' },
    { name: 'wuliuyunshu_tel', label: '推荐司机电话', kind: 'phone', placeholder: '请输入推荐司机电话(选填)' },
    { name: 'beizhu', label: '备注', kind: 'textarea', placeholder: '请输入备注(选填)' },
  ])

  function clearForm() {
    // Overwrite the values in place, because `fields` and the caller hold this same object. This
    // resets the fields that are listed in `emptyForm`, so a new field has to be added there too.
    // `caigou_id` also goes back to 0, and has to be set again if the next order needs it.
    Object.assign(form, emptyForm)
  }
  return { form, fields, clearForm }
}
