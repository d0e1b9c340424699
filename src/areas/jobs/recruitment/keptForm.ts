import { reactive, watch } from 'vue'
import type { Reply } from '@/api'
import { textOf } from '@/common/given'
import { useLoaded } from '@/components/show/loaded'

/**
 * Fills a form with the record that the server keeps; where there is none yet, or nothing to ask for, it stays empty.
 * `KeptForm` draws it:
 *
 *     const form = reactive({ name: '', phone: '' })
 *     const kept = useKeptForm(form, () => api.Recruit.ownCompanyDetail({}))
 *
 * With `orEmpty` there may be nothing yet, and after a refusal one may fill it in all the same.
 */
export function useKeptForm<Kept extends object>(
  form: Record<string, string>,
  ask?: () => Promise<Reply<Kept | null>>,
  { read = (kept: Kept) => kept as object, orEmpty = false } = {},
) {
  if (!ask) return reactive({ data: { record: null }, loading: false, failed: false, reload: () => {} })
  const kept = useLoaded<{ record: Kept | null }>(
    async () => {
      const reply = await ask()
      return { ...reply, data: { record: reply.data } }
    },
    { blank: orEmpty ? { record: null } : undefined },
  )
  watch(
    () => kept.data?.record,
    (record) => {
      const found = (record ? read(record as Kept) : {}) as Record<string, unknown>
      for (const name of Object.keys(form)) if (found[name] !== undefined) form[name] = textOf(found[name])
    },
  )
  return kept
}
