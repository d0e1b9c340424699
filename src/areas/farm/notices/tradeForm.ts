/*
 * Builds the form for a purchase or sale: its reactive values, the fields that edit them and the
 * function that extracts what is sent. The fields write into `form`, and `sent` reads the same
 * object, so it must be called once the user has finished. The product categories are loaded by
 * `classes`, which also preselects one.
 */
import { computed, reactive } from 'vue'
import { ask, api } from '@/api'
import { listOf, textOf } from '@/common/given'
import { formFields } from '@/components/form/fields'
import { fill } from '@/runtime/lasting'
import { store } from '@/store'

/** Nothing is delivered before the day on which a form is opened. */
export function today() {
  const day = new Date()
  // Local midnight: 15:30 becomes 00:00 of the same day, so the limit carries no time of day.
  day.setHours(0, 0, 0, 0)
  return day
}

/** Whom the server names as publisher; it knows him by his login. */
export const ownNumber = () => computed(() => textOf(store.userInfo.mobile))

/** What somebody buys or sells. `sent` is what the server wants to know of it. */
export function tradeForm(type = '') {
  // `reactive` unwraps the computed `mobile`, so `form.mobile` reads as plain text and follows the
  // store.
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
    mobile: ownNumber(),
  })

  async function classes() {
    const reply = await ask(api.cattel.newType({}))
    // Without a reply, `titles` is no list and the form stays as it is. An empty list does count
    // as an answer, and `fill` then gets "" as the category.
    const titles = reply && listOf(reply.data).map(({ title }) => textOf(title))
    if (titles) fill(form, { new_type: titles[0] ?? '' })
    return titles
  }

  // `today()` runs here, once for each form, so the earliest delivery day stays fixed while the
  // form is open. The region field fills three values at once.
  const fields = formFields(form, [
    {
      name: 'type',
      label: '发布目的',
      kind: 'choice',
      choices: [
        { text: '采购', value: '1' },
        { text: '销售', value: '2' },
      ],
      ask: '请选择目的',
    },
    { name: 'new_type', label: '产品分类', kind: 'choice', choices: classes, ask: '请选择产品分类' },
    { name: 'pinzhong', label: '产品名称', hint: '请输入产品名称', ask: '请选择品种' },
    { name: 'num', label: '数量', hint: '请输入数量', ask: '请填写数量' },
    { name: 'weight', label: '规格', hint: '请输入规格', ask: '请填写重量' },
    { name: 'price', label: '期望单价', hint: '请输入期望单价', ask: '请填写单价' },
    {
      name: ['province', 'city', 'area'],
      label: '交货地址',
      kind: 'region',
      hint: '选择地区',
      ask: '请选择地区',
    },
    { name: 'address_detail', label: '详细地址', hint: '请填写详细地址', ask: '请填写详细地址' },
    { name: 'time', label: '交货时间', kind: 'date', from: today(), ask: '请选择交货时间' },
    { name: 'imgs', label: '图片/视频', kind: 'media', why: '上传牛信息', whereToAllow: true },
    { name: 'content', label: '其它', hint: '其他' },
    { name: 'user_name', label: '联系人', hint: '请填写联系人', ask: '请填写联系人' },
    { name: 'mobile', label: '联系电话', locked: true },
  ])

  function sent() {
    // Takes out `mobile`, which is only displayed. The rest is a new plain object, so later typing
    // doesn't change a notice already handed over.
    const { mobile, ...notice } = form
    return notice
  }
  return { form, fields, sent }
}
