import { reactive } from 'vue'
import type { Reply } from '@/api'
import { textOf } from '@/common/given'
import { useLoaded } from '@/components/show/loaded'

/**
 * A form that begins with what the server keeps of it, if anything. It stands there only once that has come, so that
 * nobody saves empty fields over it; what is typed stays when the page is loaded anew.
 *
 *     const { form, kept } = useKeptForm({ name: '' }, () => api.door.bullInfo({}))
 *     <Loaded :of="kept" bones="form"><FormRows :fields="fields" /></Loaded>
 */
export function useKeptForm<Form extends Record<string, string>>(
  empty: Form,
  ask: () => Promise<Reply<{ [Name in keyof Form]?: unknown } | null>>,
) {
  const form = reactive({ ...empty }) as Form
  let filled = false
  const kept = useLoaded(async () => {
    const reply = await ask()
    if (reply.code !== 1) return { ...reply, data: null }
    if (!filled)
      for (const name of Object.keys(empty) as (keyof Form)[])
        form[name] = textOf(reply.data?.[name]) as Form[keyof Form]
    filled = true
    return { ...reply, data: { form } }
  })
  return { form, kept }
}
