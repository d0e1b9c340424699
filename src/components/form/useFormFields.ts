import { shallowRef, type ShallowRef } from 'vue'
import { toast } from '@/common/feedback'
import { persist } from '@/runtime/persist'
import type { AnyField, FormEntry, FieldName, FormValues } from './fieldTypes'

export interface FormFields<Form> {
  readonly form: Form
  /** What it began with, before what had been typed when the phone closed the app was there again. */
  readonly initial: Form
  readonly entries: readonly FormEntry<Form>[]
  readonly isLocked: (field: AnyField) => boolean
  /** The fields that weren't right at the last check, with what they held. */
  readonly errors: ShallowRef<ReadonlyMap<AnyField, string>>
  /** What the last check found wrong with a field, until its value changes. */
  readonly getError: (field: AnyField) => string
  /** Marks all fields that aren't right, and gives back what is said of the first. */
  readonly markErrors: (...names: FieldName<Form>[]) => string | undefined
  /**
   * Marks all fields that aren't right. What the first needs is shown, too, and the answer is false. Names, when
   * given, say which fields and in which order.
   */
  readonly check: (...names: FieldName<Form>[]) => boolean
  /** How many fields aren't right yet, for the bar of a long form: "还差2项". */
  readonly countMissing: () => number
}

const names = (field: AnyField) => [field.name].flat()

/** What is typed here isn't kept anywhere. */
const isSecret = ({ kind, label, placeholder, required }: AnyField) =>
  kind === 'password' || kind === 'pin' || /密码|验证|核验|口令/.test(`${label} ${placeholder} ${required}`)

/** What a field holds, as text. Of linked choices the last level counts. */
export function getFieldText(form: FormValues, field: AnyField) {
  const value = form[names(field).at(-1)!]
  if (field.kind === 'switch') return Number(value) ? '1' : ''
  return String(value ?? '')
}

function faultOf(form: FormValues, field: AnyField): string {
  const { required = '', check, label = '', when } = field
  if (when && !when()) return ''
  const text = getFieldText(form, field)
  if (!text) return required
  const right = check?.(text) ?? true
  return right === true ? '' : right || required || `请检查${label}`
}

/** Checks several forms that stand on one page as if they were one. */
export function checkForms(...forms: { markErrors: () => string | undefined }[]) {
  const fault = forms.map(({ markErrors }) => markErrors()).find(Boolean)
  if (fault) toast(fault)
  return !fault
}

/**
 * The rows of a form and their checks, from one table. A text in the table is a heading; its second line, if it has
 * one, is smaller and explains.
 *
 *     const form = reactive({ name: '', phone: '', city: '' })
 *     const fields = useFormFields(form, [
 *       '联系人',
 *       { name: 'name', label: '姓名', ask: '请输入姓名' },
 *       { name: 'phone', label: '手机号', kind: 'phone', ask: '请输入正确的手机号', check: isMobile },
 *       { name: 'city', label: '所在地区', kind: 'region' },
 *     ])
 *
 * `<FormRows :fields="fields" />` draws it, `submit({ check: fields.check, … })` sends it. With `locked` the whole
 * form is only shown as long as that says so: `useFormFields(form, table, { locked: () => record.value?.status === 1 })`.
 */
export function useFormFields<Form extends object>(
  form: Form,
  table: readonly FormEntry<NoInfer<Form>>[],
  { locked }: { locked?: () => boolean } = {},
): FormFields<Form> {
  const wrong: FormFields<Form>['errors'] = shallowRef(new Map())
  const fields = table.filter((entry) => typeof entry !== 'string').flat() as unknown as AnyField[]
  const start = { ...form }
  persist(form, undefined, { secretFields: fields.filter(isSecret).flatMap(names), fieldGroups: fields.map(names) })

  function mark(...only: string[]) {
    const asked = only.length ? only.flatMap((name) => fields.filter((field) => names(field).includes(name))) : fields
    const faulty = asked.filter((field) => faultOf(form as FormValues, field))
    wrong.value = new Map(faulty.map((field) => [field, getFieldText(form as FormValues, field)]))
    return faulty[0] && faultOf(form as FormValues, faulty[0])
  }
  const check = (...only: string[]) => checkForms({ markErrors: () => mark(...only) })
  const faultIn = (field: AnyField) =>
    wrong.value.get(field) === getFieldText(form as FormValues, field) ? faultOf(form as FormValues, field) : ''

  const missing = () => fields.filter((field) => faultOf(form as FormValues, field)).length
  const isLocked = (field: AnyField) =>
    Boolean(locked?.() || (typeof field.locked === 'function' ? field.locked() : field.locked))

  return {
    form,
    initial: start,
    entries: table,
    isLocked,
    errors: wrong,
    getError: faultIn,
    markErrors: mark,
    check,
    countMissing: missing,
  }
}
