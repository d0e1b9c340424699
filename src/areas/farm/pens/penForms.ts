import { reactive, watch } from 'vue'
import { api, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import type { FormField } from '@/components/form/fieldTypes'
import { useFormFields } from '@/components/form/useFormFields'

/** Initial values for all pen forms. Each form only uses some of these fields. */
const emptyForm = {
  chepai: '',
  weight: '',
  price: '',
  all_price: '',
  weight_img: '',
  dwjyhgzm: '',
  detailed_address: '',
  nickname: '',
  phone: '',
}
type PenFormValues = typeof emptyForm
type FieldName = keyof PenFormValues

const pictureOptions = { kind: 'picture', permissionReason: '上传牛信息', mentionSettings: true } as const
const penFields: Record<FieldName, FormField<PenFormValues>> = {
  chepai: { name: 'chepai', label: '车牌号', required: '请输入车牌号', placeholder: '请输入车牌号' },
  weight: { name: 'weight', label: '重量', kind: 'number', required: '请输入重量', placeholder: '请输入重量' },
  price: { name: 'price', label: '单价', kind: 'number', required: '请输入单价', placeholder: '请输入单价' },
  all_price: { name: 'all_price', label: '总价', locked: true, placeholder: '输入单价和重量自动计算' },
  weight_img: { name: 'weight_img', label: '上传磅单', required: '请上传磅单', ...pictureOptions },
  dwjyhgzm: { name: 'dwjyhgzm', label: '上传检疫证', required: '请上传检疫证', ...pictureOptions },
  detailed_address: {
    name: 'detailed_address',
    label: '收货方公司名称',
    required: '请输入收货方公司名称',
    placeholder: '请输入收货方公司名称',
  },
  nickname: {
    name: 'nickname',
    label: '收货方联系人',
    required: '请输入收货方联系人',
    placeholder: '请输入收货方联系人',
  },
  phone: {
    name: 'phone',
    label: '收货方联系电话',
    kind: 'phone',
    required: '请输入收货方联系电话',
    placeholder: '请输入收货方联系电话',
  },
}
const truckFields = ['chepai', 'weight', 'price', 'all_price'] as const
const receiverFields = ['detailed_address', 'nickname', 'phone'] as const

interface PenFormSettings {
  /** Fields above the list of animals. */
  fieldsAbove: readonly FieldName[]
  /** Fields below the list of animals. */
  fieldsBelow: readonly FieldName[]
  /** If several inputs are missing, the form reports the first one in this order. */
  checkOrder: readonly (FieldName | 'animals')[]
  noAnimalsMessage: string
  /** Sends the form. The API expects the IDs of the animals in `id`. */
  send: (values: PenFormValues & { id: (Numeric | undefined)[] }) => Promise<Reply<null>>
}

/**
 * The forms for animals that enter (`in`) or leave (`out`) the pen of the cattle market, either with a truckload or as
 * single animals.
 */
export const penForms = {
  in: {
    countLabel: '目前入栏数量：',
    truck: {
      fieldsAbove: truckFields,
      fieldsBelow: ['weight_img', 'dwjyhgzm'],
      checkOrder: ['animals', 'weight', 'chepai', 'price', 'dwjyhgzm', 'weight_img'],
      noAnimalsMessage: '请添加耳标',
      send: ({ id, chepai, weight, price, all_price, weight_img, dwjyhgzm }) =>
        api.cattel.rulancar({ id, chepai, weight, price, all_price, weight_img, dwjyhgzm }),
    },
    single: {
      fieldsAbove: [],
      fieldsBelow: ['dwjyhgzm'],
      checkOrder: ['animals', 'dwjyhgzm'],
      noAnimalsMessage: '请添加牛只',
      send: ({ id, dwjyhgzm }) => api.cattel.rulan({ id, dwjyhgzm }),
    },
  },
  out: {
    countLabel: '目前出栏数量：',
    truck: {
      fieldsAbove: truckFields,
      fieldsBelow: ['weight_img', ...receiverFields],
      checkOrder: ['chepai', 'weight', 'price', 'weight_img', 'animals', ...receiverFields],
      noAnimalsMessage: '请添加牛只',
      send: ({ dwjyhgzm, ...values }) => api.cattel.chulancar(values),
    },
    single: {
      fieldsAbove: [],
      fieldsBelow: receiverFields,
      checkOrder: ['animals', ...receiverFields],
      noAnimalsMessage: '请添加牛只',
      send: ({ id, detailed_address, nickname, phone }) => api.cattel.chulan({ id, detailed_address, nickname, phone }),
    },
  },
} satisfies Record<'in' | 'out', { countLabel: string; truck: PenFormSettings; single: PenFormSettings }>

/** Provides a form for animals that enter or leave the pen. */
export function usePenForm({ fieldsAbove, fieldsBelow, checkOrder, noAnimalsMessage, send }: PenFormSettings) {
  const values = reactive({ ...emptyForm })
  const createFields = (names: readonly FieldName[]) =>
    useFormFields(
      values,
      names.map((name) => penFields[name]),
    )
  const above = createFields(fieldsAbove)
  const below = createFields(fieldsBelow)
  watch(values, () => (values.all_price = (Number(values.weight) * Number(values.price)).toFixed(2)))

  function findInputError(name: FieldName | 'animals', animals: readonly unknown[]) {
    if (name === 'animals') return animals.length ? '' : noAnimalsMessage
    return above.getError(penFields[name]) || below.getError(penFields[name])
  }
  /** Marks all invalid fields, and shows the first error message. Returns whether the input is valid. */
  function validate(animals: readonly unknown[]) {
    above.markErrors()
    below.markErrors()
    const firstError = checkOrder.map((name) => findInputError(name, animals)).find(Boolean)
    if (firstError) toast(firstError)
    return !firstError
  }

  const sendAnimals = (animalIds: (Numeric | undefined)[]) => send({ id: animalIds, ...values })
  return { above, below, validate, sendAnimals }
}
