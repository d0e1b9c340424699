import { reactive, watch } from 'vue'
import { recordOf, type Reply } from '@/api'
import { textOf } from '@/common/given'
import { useLoaded, type LoadOptions } from '@/components/show/loaded'
import type { FormFields } from './fields'
import type { AnyField, Values } from './rows'

/**
 * Fills a form with what the server keeps, however often that comes anew. What differs from what came before was typed
 * since, and stays; a locked field always shows what is kept:
 *
 *     const sent = fillForm(fields, () => application.data)
 *
 * Once the form has been sent, `sent()` says that nothing of it counts as typed any longer; where one can go on typing
 * meanwhile, it gets what was sent.
 */
export function fillForm<Form extends object>(fields: FormFields<Form>, record: () => object | null | undefined) {
  const { isLocked } = fields
  const [form, start] = [fields.form, fields.start] as Values[] as [Values, Values]
  const rows = fields.table.filter((entry) => typeof entry !== 'string').flat() as unknown as AnyField[]
  const asText = (values: Values, name: string) => JSON.stringify(values[name] ?? '')
  const copy = (values: Values) => new Map(Object.keys(form).map((name) => [name, asText(values, name)]))
  let last = copy(start)

  function isTyped(name: string) {
    const row = rows.find((one) => [one.name].flat().includes(name)) ?? ({ name } as AnyField)
    // Half of a region that was chosen would make another one with half of what is kept.
    return !isLocked(row) && [row.name].flat().some((one) => asText(form, one) !== last.get(one))
  }

  watch(
    record,
    (kept) => {
      if (kept === undefined) return
      const found = kept as Values | null
      const names = Object.keys(form)
      const now = Object.fromEntries(
        names.map((name) => {
          const value = found?.[name] ?? start[name]
          return [name, typeof start[name] === 'string' ? textOf(value) : value]
        }),
      )
      const untouched = names.filter((name) => !isTyped(name))
      // Some fields only show what stands elsewhere.
      for (const name of untouched) Reflect.set(form, name, now[name])
      last = copy(now)
    },
    { immediate: true },
  )
  return (what: object = form) => void (last = copy(what as Values))
}

/**
 * Loads the record that a form changes, and fills the form with it. Where there is none yet, or nothing to ask for, it
 * stays empty:
 *
 *     const kept = useKeptForm(fields, () => api.Recruit.ownCompanyDetail({}))
 *     <Loaded :of="kept" bones="form"><FormRows :fields="fields" /></Loaded>
 *
 * With `orEmpty` there may be nothing yet, and after a refusal one may fill it in all the same. `read` gives the fields
 * where the record has them under other names.
 */
export function useKeptForm<Form extends object, Kept extends object>(
  fields: FormFields<Form>,
  ask?: () => Promise<Reply<Kept | null>>,
  {
    read = (kept) => kept,
    orEmpty = false,
    ...options
  }: LoadOptions & { read?: (kept: Kept) => object; orEmpty?: boolean } = {},
) {
  if (!ask) return reactive({ data: { record: null }, loading: false, failed: false, reload: () => {}, sent: () => {} })
  const kept = useLoaded<{ record: Kept | null }>(
    async () => {
      const reply = await ask()
      return { ...reply, data: { record: recordOf(reply.data) } }
    },
    { ...options, blank: orEmpty ? { record: null } : undefined },
  )
  const sent = fillForm(fields, () => kept.data && (kept.data.record ? read(kept.data.record as Kept) : null))
  return Object.assign(kept, { sent })
}
