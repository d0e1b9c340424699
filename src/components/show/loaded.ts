import { onScopeDispose, reactive, shallowRef, toRaw, watch } from 'vue'
import { unanswered } from '@/actions/once'
import { loginEnded, needsLogin, NoAnswer, recordOf, refusal, tellNoAnswer, type Reply } from '@/api/request'
import { toast } from '@/common/feedback'
import { onPullDownRefresh, onRenew, onShow } from '@/runtime'
import { store } from '@/store'

/** What lists and records have in common. */
export interface LoadOptions {
  /** Whoever comes back to the page finds it as it is now, and so does whose deed was refused or got no answer. */
  show?: boolean
  /** What comes counts whatever the `code` beside it. */
  anyCode?: boolean
  /** What is said when the server refuses, in place of its own words; `''` says nothing. */
  refused?: string
}

/** What to say about a reply; nothing where the server agreed. */
export function refusedWith(reply: Reply<unknown>, { anyCode, refused }: LoadOptions) {
  if (reply.code === 1 || (anyCode && reply.data)) return undefined
  // Whoever's login has ended may well have something here: silence would look like an empty list.
  return (loginEnded(reply) ? undefined : refused) ?? refusal(reply)
}

/** Loads what was refused for want of a login, once somebody has signed in. */
export const loadSignedIn = (refused: () => boolean, load: () => unknown) =>
  watch(
    () => store.login,
    (login) => login && refused() && load(),
  )

/**
 * One thing that a page shows, loaded at once and anew when the page is pulled down. `Loaded` draws
 * what belongs to the waiting:
 *
 *     const order = useLoaded(() => loadOrder(id), { show: true })
 *     <Loaded v-slot="{ data }" :of="order">{{ data.order_no }}</Loaded>
 *
 * What is there stays until the new comes.
 */
export function useLoaded<Data extends object | '' | null | undefined>(
  ask: () => Promise<Reply<Data>>,
  options: LoadOptions = {},
) {
  const data = shallowRef<Data>()
  let query = 0

  /** Quiet: somebody else has something to say. */
  async function load(quiet = false): Promise<void> {
    const current = ++query
    const before = data.value
    unanswered.delete(reload)
    Object.assign(loaded, { loading: true, failed: false, refusal: '', guest: false })
    try {
      const reply = await ask()
      if (current !== query) return
      // The page has changed it meanwhile, which this answer may not know yet.
      if (data.value !== before && data.value !== toRaw(reply.data)) return await load(quiet)
      const words = refusedWith(reply, options)
      loaded.guest = words !== undefined && needsLogin(reply)
      if (words === undefined) data.value = recordOf(reply.data)
      else if (!data.value) loaded.refusal = words
      else if (!quiet) toast(words)
    } catch (error) {
      if (current !== query) return
      loaded.failed = true
      if (!data.value) unanswered.add(reload)
      if (!(error instanceof NoAnswer)) console.error(error)
      // Where nothing stands yet, the page says it itself.
      else if (data.value && !quiet) tellNoAnswer(error)
    } finally {
      if (current === query) loaded.loading = false
    }
  }

  /** A page that opens is shown in the same moment, and one load is enough for both. */
  let opening: Promise<void> | undefined
  const reload = () => opening ?? load()

  /** `refusal`: what the server said when it gave nothing. `guest`: it gives this to people signed in only. */
  const loaded = reactive({ data, loading: true, failed: false, refusal: '', guest: false, reload })
  loadSignedIn(() => loaded.guest, load)
  onPullDownRefresh(reload)
  if (options.show) {
    onShow(reload)
    onRenew(() => load(true))
  }
  onScopeDispose(() => unanswered.delete(reload), true)
  opening = load()
  queueMicrotask(() => (opening = undefined))
  return loaded
}
