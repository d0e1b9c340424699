/*
 * Holds the input for a purchase or sale notice and describes the fields that edit it. The product
 * categories come from the API through a loader that the category field receives as its choices.
 * Nothing is sent from here: the caller takes the values from `getRequestParams` when it submits.
 */
import { reactive } from 'vue'
import { withErrorToast, api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { useFormFields } from '@/components/form/useFormFields'
import { prefill } from '@/runtime/persist'
import { createTransportDateField, useOwnPhoneNumber } from './noticeFields'

/** Provides the form for a purchase notice (`type` 1) or a sale notice (`type` 2). Users can change the type. */
export function useTradeNoticeForm(type = '') {
  // `type` is text, because the choices below use the values '1' and '2'. With the default '' no
  // purpose is selected yet.
  const form = reactive({
    type,
    new_type: '',
    pinzhong: '',
    num: '',
    weight: '',
    price: '',
    province: '',
    city: '',
    area: '',
    address_detail: '',
    time: '',
    imgs: '',
    content: '',
    user_name: '',
    mobile: useOwnPhoneNumber(),
  })

  /** Loads the product categories. Selects the first one, unless the user has already chosen a category. */
  async function loadCategories() {
    const reply = await withErrorToast(api.cattel.newType({}))
    // A failed request returns false instead of an empty list, and leaves the chosen category
    // untouched.
    if (!reply) return false
    const titles = arrayOrEmpty(reply.data).map(({ title }) => toText(title))
    // Without any categories, `titles[0]` is undefined, and the fallback keeps `new_type` a
    // string.
    prefill(form, { new_type: titles[0] ?? '' })
    return titles
  }

  // Fields without a `required` message, such as pictures and other remarks, are optional. The
  // region field fills three form values at once.
  const fields = useFormFields(form, [
    {
      name: 'type',
      label: '发布目的',
      kind: 'choice',
      choices: [
        { text: '采购', value: '1' },
        { text: '销售', value: '2' },
      ],
      required: '请选择目的',
    },
    { name: 'new_type', label: '产品分类', kind: 'choice', choices: loadCategories, required: '请选择产品分类' },
    { name: 'pinzhong', label: '产品名称', placeholder: '请输入产品名称', required: '请选择品种' },
    { name: 'num', label: '数量', placeholder: '请输入数量和单位，如20头', required: '请填写数量' },
    { name: 'weight', label: '规格', placeholder: '请输入规格', required: '请填写重量' },
    { name: 'price', label: '期望单价', placeholder: '请输入单价和单位，如15元/斤', required: '请填写单价' },
    {
      name: ['province', 'city', 'area'],
      label: '交货地址',
      kind: 'region',
      placeholder: '选择地区',
      required: '请选择地区',
    },
    {
      name: 'address_detail',
      label: '详细地址',
      kind: 'address',
      placeholder: '请填写详细地址',
      required: '请填写详细地址',
    },
    createTransportDateField('time', '交货时间'),
    { name: 'imgs', label: '图片/视频', kind: 'media', permissionReason: '上传牛信息', mentionSettings: true },
    { name: 'content', label: '其它', placeholder: '其他' },
    { name: 'user_name', label: '联系人', placeholder: '请填写联系人', required: '请填写联系人' },
    { name: 'mobile', label: '联系电话', locked: true },
  ])

  function getRequestParams() {
    // Don't send `mobile`, because the server knows the phone number of the logged-in user.
    const { mobile, ...notice } = form
    // This is a new object with the values of this moment, so call the function again after
    // further edits.
    return notice
  }
  return { form, fields, getRequestParams }
}
