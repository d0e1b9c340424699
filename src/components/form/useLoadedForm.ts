import { reactive, watch } from 'vue'
import { validateRecord, type Reply } from '@/api'
import { toText } from '@/common/coerce'
import { prefill, markSaved } from '@/runtime/persist'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'
import type { FormFields } from './useFormFields'
import type { AnyField, FormValues } from './fieldTypes'

/**
 * Fills a form with what the server keeps, however often that comes; what was typed stays, and a locked field always shows
 * what is kept:
 *
 *     const sent = prefillForm(fields, () => application.data)
 *
 * Once the form has been sent, `sent()` says that nothing of it counts as typed any longer; where one can go on typing
 * meanwhile, it gets what was sent.
 */
export function prefillForm<Form extends object>(fields: FormFields<Form>, record: () => object | null | undefined) {
  const { form, isLocked } = fields
  const start = fields.initial as FormValues
  const rows = fields.entries.filter((entry) => typeof entry !== 'string').flat() as unknown as AnyField[]
  const rowOf = (name: string) => rows.find((one) => [one.name].flat().includes(name)) ?? ({ name } as AnyField)

  watch(
    record,
    (kept) => {
      if (kept === undefined) return
      const now = Object.keys(form).map((name) => {
        const value = (kept as FormValues | null)?.[name] ?? start[name]
        return [name, typeof start[name] === 'string' ? toText(value) : value]
      })
      prefill(form, Object.fromEntries(now) as Form, (name) => isLocked(rowOf(name)))
    },
    { immediate: true },
  )
  return (what: object = form) => markSaved(form, what)
}

/**
 * Loads the record that a form changes, and fills the form with it. Where there is none yet, or nothing to ask for, it
 * stays empty:
 *
 *     const kept = useLoadedForm(fields, () => api.Recruit.ownCompanyDetail({}))
 *     <AsyncContent :source="kept" skeleton="form"><FormRows :fields="fields" /></AsyncContent>
 *
 * With `orEmpty` there may be nothing yet, and after a refusal one may fill it in all the same. `read` gives the fields
 * where the record has them under other names.
 */
export function useLoadedForm<Form extends object, Kept extends object>(
  fields: FormFields<Form>,
  ask?: () => Promise<Reply<Kept | null>>,
  {
    toFormValues = (kept) => kept,
    allowEmpty = false,
    ...options
  }: LoadOptions & { toFormValues?: (kept: Kept) => object; allowEmpty?: boolean } = {},
) {
  if (!ask)
    return reactive({ data: { record: null }, loading: false, failed: false, reload: () => {}, markSaved: () => {} })
  const kept = useAsyncData<{ record: Kept | null }>(
    async () => {
      const reply = await ask()
      return { ...reply, data: { record: validateRecord(reply.data) } }
    },
    { ...options, fallback: allowEmpty ? { record: null } : undefined },
  )
  const sent = prefillForm(
    fields,
    () => kept.data && (kept.data.record ? toFormValues(kept.data.record as Kept) : null),
  )
  return Object.assign(kept, { markSaved: sent })
}
