import { reactive, watch } from 'vue'
import { validateRecord, type Reply } from '@/api'
import { toText } from '@/common/coerce'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'
import { prefill } from '@/runtime/persist'
import type { AnyField, FormValues } from './fieldTypes'
import type { FormFields } from './useFormFields'

/**
 * Fills a form with a record from the server, and updates the form whenever the record changes. Fields that the user
 * has edited keep their input, unless they are locked:
 *
 *     prefillForm(fields, () => application.data)
 *
 * After the user has saved the form, the input still counts as edited until the record contains the same values. Before
 * that, the server may send an old copy of the record.
 */
export function prefillForm<Form extends object>(fields: FormFields<Form>, record: () => object | null | undefined) {
  const { form, isLocked } = fields
  const initialValues = fields.initial as FormValues
  const allFields = fields.entries.filter((entry) => typeof entry !== 'string').flat() as unknown as AnyField[]

  function isNameLocked(name: string) {
    const field = allFields.find((other) => [other.name].flat().includes(name))
    // Some values have no visible field. They are locked only if the whole form is locked.
    return isLocked(field ?? ({ name } as AnyField))
  }

  /** Returns the saved value of a field, or its initial value if there is none. Text fields always get a string. */
  function getFormValue(savedValues: FormValues, name: string) {
    const value = savedValues[name] ?? initialValues[name]
    return typeof initialValues[name] === 'string' ? toText(value) : value
  }

  watch(
    record,
    (savedRecord) => {
      // `undefined` means that the record hasn't loaded yet, and `null` that there is none.
      if (savedRecord === undefined) return
      const savedValues = (savedRecord ?? {}) as FormValues
      const formValues = Object.keys(form).map((name) => [name, getFormValue(savedValues, name)])
      prefill(form, Object.fromEntries(formValues) as Form, isNameLocked)
    },
    { immediate: true },
  )
}

interface LoadedFormOptions<SavedRecord> extends LoadOptions {
  /** Converts the record to form values if its field names differ from those of the form. */
  toFormValues?: (record: SavedRecord) => object
  /** Let the user fill in the empty form if loading fails. Use this if the record may not exist yet. */
  allowEmpty?: boolean
}

/**
 * Loads the record that a form edits, and fills the form with it:
 *
 *     const company = useLoadedForm(fields, () => api.Recruit.ownCompanyDetail({}))
 *     <AsyncContent :source="company" skeleton="form"><FormRows :fields="fields" /></AsyncContent>
 *
 * The form stays empty if there is no record yet, or if `loadRecord` is undefined because the form creates a new one.
 */
export function useLoadedForm<Form extends object, SavedRecord extends object>(
  fields: FormFields<Form>,
  loadRecord?: () => Promise<Reply<SavedRecord | null>>,
  { toFormValues = (record) => record, allowEmpty = false, ...loadOptions }: LoadedFormOptions<SavedRecord> = {},
) {
  if (!loadRecord) return reactive({ data: { record: null }, loading: false, failed: false, reload: () => {} })
  const asyncRecord = useAsyncData<{ record: SavedRecord | null }>(
    async () => {
      const reply = await loadRecord()
      return { ...reply, data: { record: validateRecord(reply.data) } }
    },
    // The form keeps the user's input when the record loads again.
    { refreshIfStale: true, ...loadOptions, fallback: allowEmpty ? { record: null } : undefined },
  )
  prefillForm(fields, () => {
    if (!asyncRecord.data) return undefined
    const { record } = asyncRecord.data
    return record ? toFormValues(record as SavedRecord) : null
  })
  return asyncRecord
}
