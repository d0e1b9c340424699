import { shallowRef, type ShallowRef } from 'vue'
import { toast } from '@/common/feedback'
import { persist } from '@/runtime/persist'
import type { AnyField, FormEntry, FieldName, FormValues } from './fieldTypes'

export interface FormFields<Form> {
  readonly form: Form
  /** The form's original values. Unlike `form`, they never include unsent input that was restored after a restart. */
  readonly initial: Form
  readonly entries: readonly FormEntry<Form>[]
  readonly isLocked: (field: AnyField) => boolean
  /** The invalid fields of the last validation, each with the text that the field contained at that time. */
  readonly errors: ShallowRef<ReadonlyMap<AnyField, string>>
  /** Returns a field's error message from the last validation, or `''` if the user has changed the field since then. */
  readonly getError: (field: AnyField) => string
  /** Validates the fields, marks all invalid ones and returns the first error message, if there is one. */
  readonly markErrors: (...names: FieldName<Form>[]) => string | undefined
  /**
   * Validates the fields, marks all invalid ones and shows the first error message as a toast. Returns whether all
   * fields are valid. Pass field names to validate only these fields, in this order.
   */
  readonly check: (...names: FieldName<Form>[]) => boolean
  /**
   * Returns the number of missing or invalid fields. Long forms show this number as their progress: "还差2项" (2 fields
   * left).
   */
  readonly countMissing: () => number
}

/** Returns a field's names as an array. A field has several names if it stores each level of a choice separately. */
const getFieldNames = (field: AnyField) => [field.name].flat()

/** Whether a field contains a password or a verification code, which must not be persisted on the phone. */
function isSecretField({ kind, label, placeholder, required }: AnyField) {
  if (kind === 'password' || kind === 'pin' || kind === 'smsCode') return true
  const fieldTexts = `${label} ${placeholder} ${required}`
  return /密码|验证|核验|口令/.test(fieldTexts)
}

/** Returns a field's value as a string. For a field with several levels, returns the value of the last level. */
export function getFieldText(form: FormValues, field: AnyField) {
  const lastName = getFieldNames(field).at(-1)!
  const value = form[lastName]
  if (field.kind !== 'switch') return String(value ?? '')
  // A switch that is off counts as an empty field.
  const isOn = Boolean(Number(value))
  return isOn ? '1' : ''
}

/** Validates a field and returns its error message, or an empty string if the field is valid or hidden. */
function getFieldError(form: FormValues, field: AnyField): string {
  const isHidden = field.showIf && !field.showIf()
  if (isHidden) return ''
  // `required` is the error message for an empty field. Optional fields have none.
  const { required = '', check, label = '' } = field
  const text = getFieldText(form, field)
  if (!text) return required
  const checkResult = check?.(text) ?? true
  if (checkResult === true) return ''
  const customMessage = checkResult || required
  return customMessage || `请检查${label}`
}

/** Validates several forms of a page. Marks all invalid fields, but shows only the first error message as a toast. */
export function checkForms(...forms: { markErrors: () => string | undefined }[]) {
  const errors = forms.map(({ markErrors }) => markErrors())
  const firstError = errors.find(Boolean)
  if (firstError) toast(firstError)
  return !firstError
}

/**
 * Describes the rows of a form and how to validate them. A string adds a heading. Its second line, if any, appears as a
 * smaller explanation.
 *
 *     const form = reactive({ name: '', phone: '', city: '' })
 *     const fields = useFormFields(form, [
 *       '联系人',
 *       { name: 'name', label: '姓名', required: '请输入姓名' },
 *       { name: 'phone', label: '手机号', kind: 'phone', required: '请输入正确的手机号', check: isMobileNumber },
 *       { name: 'city', label: '所在地区', kind: 'region' },
 *     ])
 *
 * Show the form with `<FormRows :fields="fields" />` and send it with `submit({ check: fields.check, … })`. Use the
 * option `locked` to make the whole form read-only, for example during a review:
 *
 *     useFormFields(form, entries, { locked: () => application.value?.status === 1 })
 */
export function useFormFields<Form extends object>(
  form: Form,
  entries: readonly FormEntry<NoInfer<Form>>[],
  { locked }: { locked?: () => boolean } = {},
): FormFields<Form> {
  const values = form as FormValues
  const initial = { ...form }
  const fields = entries.filter((entry) => typeof entry !== 'string').flat() as unknown as AnyField[]
  persist(form, undefined, {
    secretFields: fields.filter(isSecretField).flatMap(getFieldNames),
    fieldGroups: fields.map(getFieldNames),
  })

  const errors: FormFields<Form>['errors'] = shallowRef(new Map())
  const isInvalid = (field: AnyField) => getFieldError(values, field) !== ''
  const findFields = (name: string) => fields.filter((field) => getFieldNames(field).includes(name))

  function markErrors(...names: string[]) {
    const checkedFields = names.length ? names.flatMap(findFields) : fields
    const invalidFields = checkedFields.filter(isInvalid)
    errors.value = new Map(invalidFields.map((field) => [field, getFieldText(values, field)]))
    const [firstInvalidField] = invalidFields
    return firstInvalidField && getFieldError(values, firstInvalidField)
  }

  function getError(field: AnyField) {
    const isUnchanged = errors.value.get(field) === getFieldText(values, field)
    return isUnchanged ? getFieldError(values, field) : ''
  }

  function isLocked(field: AnyField) {
    if (locked?.()) return true
    return Boolean(typeof field.locked === 'function' ? field.locked() : field.locked)
  }

  return {
    form,
    initial,
    entries,
    isLocked,
    errors,
    getError,
    markErrors,
    check: (...names) => checkForms({ markErrors: () => markErrors(...names) }),
    countMissing: () => fields.filter(isInvalid).length,
  }
}
