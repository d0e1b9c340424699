/*
 * Describes the ways in which animals enter or leave the pen, and turns one of them into a working
 * form. Each way names its fields, the order of its checks and the API call that sends it.
 * `penSheet` keeps the typed values in one reactive sheet, which the fields above and below the
 * animals share. `send` doesn't validate, so call `check` first.
 */
import { reactive, watch } from 'vue'
import { api, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { useFormFields } from '@/components/form/useFormFields'
import type { FormField } from '@/components/form/fieldTypes'

/** All that is written down when animals come or leave. Each way asks for some of it. */
const blank = {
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
type Sheet = typeof blank
type Name = keyof Sheet

const photo = { kind: 'picture', permissionReason: '上传牛信息', mentionSettings: true } as const
/**
 * `all_price` is locked and has no `required` message, because `penSheet` calculates it.
 */
const fields: Record<Name, FormField<Sheet>> = {
  chepai: { name: 'chepai', label: '车牌号', required: '请输入车牌号', placeholder: '请输入车牌号' },
  weight: { name: 'weight', label: '重量', kind: 'number', required: '请输入重量', placeholder: '请输入重量' },
  price: { name: 'price', label: '单价', kind: 'number', required: '请输入单价', placeholder: '请输入单价' },
  all_price: { name: 'all_price', label: '总价', locked: true, placeholder: '输入单价和重量自动计算' },
  weight_img: { name: 'weight_img', label: '上传磅单', required: '请上传磅单', ...photo },
  dwjyhgzm: { name: 'dwjyhgzm', label: '上传检疫证', required: '请上传检疫证', ...photo },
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
const load = ['chepai', 'weight', 'price', 'all_price'] as const
const receiver = ['detailed_address', 'nickname', 'phone'] as const

/**
 * A required field that is missing from `checks` gets marked when invalid, but neither shows a
 * toast nor makes `check` fail.
 */
interface Way {
  /** Above the animals, and below them. */
  above: readonly Name[]
  below: readonly Name[]
  /** In what order the user is told what is missing. */
  checks: readonly (Name | 'animals')[]
  noAnimals: string
  /**
   * The sheet is partial because `penSheet` passes only the fields that the way lists.
   */
  send: (sheet: Partial<Sheet> & { id: unknown[] }) => Promise<Reply<null>>
}

/** How animals come into the market's pen, and how they leave it: on one lorry, or one by one. */
export const steps = {
  in: {
    counted: '目前入栏数量：',
    truck: {
      above: load,
      below: ['weight_img', 'dwjyhgzm'],
      checks: ['animals', 'weight', 'chepai', 'price', 'dwjyhgzm', 'weight_img'],
      noAnimals: '请添加耳标',
      send: (sheet) => api.cattel.rulancar(sheet),
    },
    head: {
      above: [],
      below: ['dwjyhgzm'],
      checks: ['animals', 'dwjyhgzm'],
      noAnimals: '请添加牛只',
      send: (sheet) => api.cattel.rulan(sheet),
    },
  },
  out: {
    counted: '目前出栏数量：',
    truck: {
      above: load,
      below: ['weight_img', ...receiver],
      checks: ['chepai', 'weight', 'price', 'weight_img', 'animals', ...receiver],
      noAnimals: '请添加牛只',
      send: (sheet) => api.cattel.chulancar(sheet),
    },
    head: {
      above: [],
      below: receiver,
      checks: ['animals', ...receiver],
      noAnimals: '请添加牛只',
      send: (sheet) => api.cattel.chulan(sheet),
    },
  },
} satisfies Record<'in' | 'out', { counted: string; truck: Way; head: Way }>

/** What is typed for one way; the other one has a sheet of its own. */
export function penSheet({ above, below, checks, noAnimals, send }: Way) {
  // A copy, so that forms don't write into the shared `blank`.
  const sheet = reactive({ ...blank })
  const tables = [above, below].map((names) =>
    useFormFields(
      sheet,
      names.map((name) => fields[name]),
    ),
  )
  // Weight '120' and price '2.5' give '300.00'. An empty input counts as 0, and text that isn't a
  // number gives 'NaN'. Vue runs the callback later, not during the assignment. Writing
  // `all_price` changes the watched sheet too, but the same inputs give the same text, so it
  // settles.
  watch(sheet, () => (sheet.all_price = (Number(sheet.weight) * Number(sheet.price)).toFixed(2)))

  function check(animals: readonly unknown[]) {
    for (const table of tables) table.markErrors()
    // Yields one entry per check, falsy if nothing is wrong. Joining the messages of both tables
    // assumes that at most one of them reports a given field.
    const faults = checks.map((name) =>
      name === 'animals' ? !animals.length && noAnimals : tables.map((table) => table.getError(fields[name])).join(''),
    )
    const first = faults.find(Boolean)
    if (first) toast(first)
    return !first
  }
  // Reads the sheet at the time of sending. For `in` by `head` the result holds only `dwjyhgzm`,
  // so the calculated `all_price` stays out of the request.
  const said = () => Object.fromEntries([...above, ...below].map((name) => [name, sheet[name]]))
  return { above: tables[0]!, below: tables[1]!, check, send: (id: unknown[]) => send({ id, ...said() }) }
}
