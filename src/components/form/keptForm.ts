import { reactive, watch } from 'vue'
import { recordOf, type Reply } from '@/api'
import { textOf } from '@/common/given'
import { fill, settle } from '@/runtime/lasting'
import { useLoaded, type LoadOptions } from '@/components/show/loaded'
import type { FormFields } from './fields'
import type { AnyField, Values } from './rows'

/**
 * Fills a form with what the server keeps, however often that comes; what was typed stays, and a locked field always shows
 * what is kept:
 *
 *     const sent = fillForm(fields, () => application.data)
 *
 * Once the form has been sent, `sent()` says that nothing of it counts as typed any longer; where one can go on typing
 * meanwhile, it gets what was sent.
 */
export function fillForm<Form extends object>(fields: FormFields<Form>, record: () => object | null | undefined) {
  const { form, isLocked } = fields
  const start = fields.start as Values
  const rows = fields.table.filter((entry) => typeof entry !== 'string').flat() as unknown as AnyField[]
  const rowOf = (name: string) => rows.find((one) => [one.name].flat().includes(name)) ?? ({ name } as AnyField)

  watch(
    record,
    (kept) => {
      if (kept === undefined) return
      const now = Object.keys(form).map((name) => {
        const value = (kept as Values | null)?.[name] ?? start[name]
        return [name, typeof start[name] === 'string' ? textOf(value) : value]
      })
      fill(form, Object.fromEntries(now) as Form, (name) => isLocked(rowOf(name)))
    },
    { immediate: true },
  )
  return (what: object = form) => settle(form, what)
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
