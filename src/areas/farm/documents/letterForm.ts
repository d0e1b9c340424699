/*
 * Builds the form for a letter about one purchase order. `form` points to a reactive object:
 * typing changes that object, while choosing an order puts another one in its place, and `fields`
 * is then computed anew so that the inputs write to the new object. Orders are loaded when the
 * choices are asked for and none are there yet. `sent` hands the caller a copy of whatever object
 * is current.
 */
import { computed, reactive, shallowRef, watch } from 'vue'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { useFormFields } from '@/components/form/useFormFields'
import { persist } from '@/runtime/persist'
import { agreed, agreementRows, goodsRows, supplierRows } from './agreed'
import { inCapitals } from './capitals'
import type { TradeDocument } from './document'

/** All that a letter says; a purchase order brings more along. */
const empty = {
  caigou_id: '' as string | number,
  ...agreed,
  yunfei: '',
  shji_yunfei: '',
  weiyuejin: '',
  weiyue_descc: '',
  shiji_jine: '',
  big_shiji_jine: '',
}
type Letter = typeof empty

/** Party A says what has arrived of one of its purchase orders, and what is to be paid for it. */
export function letterForm() {
  const form = shallowRef<Letter>(reactive({ ...empty }))
  persist({
    get letter() {
      return form.value
    },
    // Copies the kept values into the current object instead of replacing it, so that it stays
    // reactive and the fields stay bound to it.
    set letter(kept) {
      Object.assign(form.value, kept)
    },
  })

  /** Each keeps what is typed after it was chosen, in case the user comes back to it. */
  const orders = shallowRef<(Letter & TradeDocument)[]>()
  async function loadOrders() {
    const { code, data } = await api.cattel.mycaigoulistbefore({})
    // After a failure `orders` stays undefined, so the next request for choices loads again. After
    // a success the choices come from `orders`, and the empty array returned only tells the two
    // outcomes apart.
    if (code !== 1) return undefined
    // What the order says wins over the blanks, which fill in just the keys that it lacks, such as
    // those of the settlement. A null from the order stays null.
    orders.value = arrayOrEmpty(data).map((order) => reactive({ ...empty, ...order } as Letter & TradeDocument))
    return []
  }
  function takeOrder(id: string | number) {
    // An id that isn't among the orders leaves the current object in place. The id has to be
    // written after the swap, or it would end up in the object that the user has just left.
    form.value = orders.value?.find((order) => isSameNumber(order.id, id)) ?? form.value
    form.value.caigou_id = id
  }

  // Watches the object along with the amount, because a swap changes the amount too. Typing 200
  // into the same object writes 贰佰元整, whereas switching to another order leaves its capitals as
  // they were. Capitals edited by hand last until the amount changes again.
  watch(
    () => [form.value, form.value.shiji_jine] as const,
    ([now, amount], [before]) => {
      // Another order brings its own words.
      if (now === before) now.big_shiji_jine = inCapitals(toText(amount))
    },
  )

  const fields = computed(() => {
    const letter = form.value
    return useFormFields(letter, [
      {
        name: 'caigou_id',
        label: '采购单选择',
        kind: 'choice',
        placeholder: '请选择采购单',
        choices: () =>
          orders.value?.map(({ id = '', hetong_num, order_num }) => ({
            value: id,
            // Not every order has a number on paper.
            text: toText(hetong_num) || toText(order_num),
          })) ?? loadOrders(),
        // A getter, so that it gives the number as it stands when read; the user can edit
        // `hetong_num` further down in the same form.
        get fallbackLabel() {
          return toText(letter.hetong_num)
        },
        onChoose: ({ value }) => takeOrder(value),
      },
      ...agreementRows('本函'),
      '双方',
      {
        name: 'merchant_name',
        label: '甲方(需求方)',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入甲方(需求方)',
      },
      { name: 'merchant_user', label: '甲方制表人', markRequired: true, placeholder: '请输入甲方制表人' },
      { name: 'merchant_user_phone', label: '甲方电话', markRequired: true, placeholder: '请输入甲方电话' },
      ...supplierRows,
      ...goodsRows({ name: 'shuliang', label: '数量(单位)', markRequired: true, placeholder: '请输入数量' }),
      '到岸',
      {
        name: 'jiaohuoriqi',
        label: '货物实际到岸时间',
        kind: 'date',
        markRequired: true,
        placeholder: '请选择货物实际到岸时间',
      },
      {
        name: 'shouhuodidian',
        label: '甲方指定到岸地点',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入甲方指定到岸地点',
      },
      {
        name: 'fahuodidian',
        label: '乙方发货地点',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入乙方发货地点',
      },
      '结算',
      { name: 'weiyuejin', label: '增加或减少违约金额(元)', placeholder: '请输入违约金额(元)' },
      { name: 'weiyue_descc', label: '违约事项', kind: 'textarea', placeholder: '请输入违约事项' },
      { name: 'yunfei', label: '预估运费(元)', markRequired: true, placeholder: '请输入预估运费(元)' },
      { name: 'shji_yunfei', label: '实际运费(元)', markRequired: true, placeholder: '请输入实际运费(元)' },
      {
        name: 'shiji_jine',
        label: '实际结算货款总金额(元)',
        markRequired: true,
        placeholder: '请输入实际结算货款总金额(元)',
      },
      {
        name: 'big_shiji_jine',
        label: '实际结算货款总金额(大写)',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入实际结算货款总金额(大写)',
      },
    ])
  })
  // Copies at the time of the call, so later typing doesn't alter what was handed out. The copy
  // also has the order's other fields, such as its `id`, once an order is chosen.
  return { fields, sent: () => ({ ...form.value }) }
}
