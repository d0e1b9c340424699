import { shallowRef, type ShallowRef } from 'vue'
import { toast } from '@/common/feedback'
import { lasting } from '@/runtime/lasting'
import type { AnyField, Entry, Name, Values } from './rows'

export interface FormFields<Form> {
  readonly form: Form
  /** What it began with, before what had been typed when the phone closed the app was there again. */
  readonly start: Form
  readonly table: readonly Entry<Form>[]
  readonly isLocked: (field: AnyField) => boolean
  /** The fields that weren't right at the last check, with what they held. */
  readonly wrong: ShallowRef<ReadonlyMap<AnyField, string>>
  /** What the last check found wrong with a field, until its value changes. */
  readonly faultIn: (field: AnyField) => string
  /** Marks all fields that aren't right, and gives back what is said of the first. */
  readonly mark: (...names: Name<Form>[]) => string | undefined
  /**
   * Marks all fields that aren't right. What the first needs is shown, too, and the answer is false. Names, when
   * given, say which fields and in which order.
   */
  readonly check: (...names: Name<Form>[]) => boolean
  /** How many fields aren't right yet, for the bar of a long form: "还差2项". */
  readonly missing: () => number
}

const names = (field: AnyField) => [field.name].flat()

/** What is typed here isn't kept anywhere. */
const isSecret = ({ kind, label, hint, ask }: AnyField) =>
  kind === 'password' || kind === 'pin' || /密码|验证|核验|口令/.test(`${label} ${hint} ${ask}`)

/** What a field holds, as text. Of linked choices the last level counts. */
export function textIn(form: Values, field: AnyField) {
  const value = form[names(field).at(-1)!]
  if (field.kind === 'switch') return Number(value) ? '1' : ''
  return String(value ?? '')
}

function faultOf(form: Values, field: AnyField): string {
  const { ask = '', check, label = '', when } = field
  if (when && !when()) return ''
  const text = textIn(form, field)
  if (!text) return ask
  const right = check?.(text) ?? true
  return right === true ? '' : right || ask || `请检查${label}`
}

/** Checks several forms that stand on one page as if they were one. */
export function checkAll(...forms: { mark: () => string | undefined }[]) {
  const fault = forms.map(({ mark }) => mark()).find(Boolean)
  if (fault) toast(fault)
  return !fault
}

/**
 * The rows of a form and their checks, from one table. A text in the table is a heading; its second line, if it has
 * one, is smaller and explains.
 *
 *     const form = reactive({ name: '', phone: '', city: '' })
 *     const fields = formFields(form, [
 *       '联系人',
 *       { name: 'name', label: '姓名', ask: '请输入姓名' },
 *       { name: 'phone', label: '手机号', kind: 'phone', ask: '请输入正确的手机号', check: isMobile },
 *       { name: 'city', label: '所在地区', kind: 'region' },
 *     ])
 *
 * `<FormRows :fields="fields" />` draws it, `submit({ check: fields.check, … })` sends it. With `locked` the whole
 * form is only shown as long as that says so: `formFields(form, table, { locked: () => record.value?.status === 1 })`.
 */
export function formFields<Form extends object>(
  form: Form,
  table: readonly Entry<NoInfer<Form>>[],
  { locked }: { locked?: () => boolean } = {},
): FormFields<Form> {
  const wrong: FormFields<Form>['wrong'] = shallowRef(new Map())
  const fields = table.filter((entry) => typeof entry !== 'string').flat() as unknown as AnyField[]
  const start = { ...form }
  lasting(form, undefined, { secret: fields.filter(isSecret).flatMap(names), joined: fields.map(names) })

  function mark(...only: string[]) {
    const asked = only.length ? only.flatMap((name) => fields.filter((field) => names(field).includes(name))) : fields
    const faulty = asked.filter((field) => faultOf(form as Values, field))
    wrong.value = new Map(faulty.map((field) => [field, textIn(form as Values, field)]))
    return faulty[0] && faultOf(form as Values, faulty[0])
  }
  const check = (...only: string[]) => checkAll({ mark: () => mark(...only) })
  const faultIn = (field: AnyField) =>
    wrong.value.get(field) === textIn(form as Values, field) ? faultOf(form as Values, field) : ''

  const missing = () => fields.filter((field) => faultOf(form as Values, field)).length
  const isLocked = (field: AnyField) =>
    Boolean(locked?.() || (typeof field.locked === 'function' ? field.locked() : field.locked))

  return { form, start, table, isLocked, wrong, faultIn, mark, check, missing }
}
