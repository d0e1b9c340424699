import { onScopeDispose, reactive, shallowRef, toRaw, watch } from 'vue'
import {
  isLoginExpired,
  needsLogin,
  AbortedError,
  validateRecord,
  getErrorMessage,
  toastNoResponse,
  NoResponseError,
  type Reply,
} from '@/api/request'
import { hasReplyData, retryOnce } from '@/api/withErrorToast'
import { toast } from '@/common/feedback'
import { registerRetry } from '@/common/failedRequests'
import { onBeforeSubmit, onPullDownRefresh, onRefetch, onShow } from '@/runtime'
import { $on } from '@/runtime/events'
import { store } from '@/store'

/** What lists and records have in common. */
export interface LoadOptions {
  /** Whoever comes back to the page finds it as it is now, and so does whose deed was refused or got no answer. */
  reloadOnShow?: boolean
  /** What comes counts whatever the `code` beside it. */
  ignoreCode?: boolean
  /**
   * What is said when the server refuses, in place of its own words. With `''` no toast says it; where nothing stands
   * yet, the server's words do.
   */
  errorMessage?: string
}

interface RecordOptions<Data, Shown> extends LoadOptions {
  /** Finds in the answer what the page shows, or makes it of it, as `rows` does for lists: `(data) => data?.list`. */
  transform?: (data: Data) => Shown
  /** No deed needs it, or not as long as this says so: orders and forms go out without it. */
  optional?: boolean | (() => boolean)
  /**
   * What stands there for whoever goes on after a refusal. A form has it whose record may not exist yet: nobody knows
   * whether the server says that, or is only busy.
   */
  fallback?: NoInfer<Shown>
}

type Nothing = '' | null | undefined

/** What to say about a reply; nothing where the server agreed. */
export function getLoadError(reply: Reply<unknown>, { ignoreCode, errorMessage }: LoadOptions) {
  if (ignoreCode ? hasReplyData(reply) : reply.code === 1) return undefined
  // Whoever's login has ended may well have something here: silence would look like an empty list.
  return (isLoginExpired(reply) ? undefined : errorMessage) ?? getErrorMessage(reply)
}

declare module '@/runtime/events' {
  interface AppEvents {
    /** A deed has worked, which was tapped at this time. */
    submitted: number
  }
}

/**
 * Asks again after a deed. What was loaded since the tap, or is still on its way, may be older than what the deed has
 * changed.
 */
export function reloadAfterSubmit(list: { loading: boolean }, load: () => unknown) {
  let came = -1
  watch(
    () => list.loading,
    () => (came = performance.now()),
    { flush: 'sync' },
  )
  const renew = (since: number) => void ((list.loading || came >= since) && load())
  onScopeDispose($on('submitted', renew), true)
}

/** Loads what was refused once somebody has signed in, also to the talent portal. */
export function reloadAfterLogin(refused: () => boolean, load: () => unknown) {
  const again = () => void (refused() && load())
  watch(
    () => store.login,
    (login) => login && again(),
  )
  onScopeDispose($on('portalSignedIn', again), true)
}

/**
 * One thing that a page shows, loaded at once and anew when the page is pulled down. `AsyncContent` draws
 * what belongs to the waiting:
 *
 *     const order = useAsyncData(() => loadOrder(id), { show: true })
 *     <AsyncContent v-slot="{ data }" :source="order">{{ data.order_no }}</AsyncContent>
 *
 * What is there stays until the new comes. A deed on the page waits for the record, and isn't done while that is lost;
 * one that no deed needs is `beside` it.
 */
export function useAsyncData<Data extends Nothing | object, Shown extends Nothing | object = Data>(
  ask: () => Promise<Reply<Data>>,
  options: RecordOptions<Data, Shown> = {},
) {
  const { optional, fallback, transform = (given: unknown) => given as Shown } = options
  const data = shallowRef<Shown>()
  let query = 0
  /** The latest question has been answered: what stands there is what there is. */
  let known = false
  /** Whether somebody was signed in then: a guest is told less. */
  let signedIn = false
  let latest: Promise<void>

  const agreed = (reply: Reply<Data>) => getLoadError(reply, options) === undefined
  /** `quiet`: the deed that led to this load tells the user how it went, so no toast does. */
  const load = (quiet = false) => (latest = run(quiet))
  async function run(quiet: boolean): Promise<void> {
    const current = ++query
    const before = data.value
    const stood = Boolean(before) && signedIn === store.login
    known = false
    const refusedTwice = Boolean(loaded.errorMessage) && !loaded.needsLogin
    isMissing(false)
    Object.assign(loaded, { loading: true, failed: false, errorMessage: '', needsLogin: false })
    try {
      const reply = await (stood || refusedTwice ? ask() : retryOnce(ask, agreed))
      if (current !== query) return
      // The page has changed the record while the answer was on its way. The answer may be older than that: ask again.
      if (data.value !== before && data.value !== toRaw(reply.data)) return await load(quiet)
      const words = getLoadError(reply, options)
      loaded.needsLogin = words !== undefined && needsLogin(reply)
      if (words === undefined) {
        data.value = validateRecord(transform(validateRecord(reply.data)))
        known = true
        signedIn = store.login
      } else if (!data.value) loaded.errorMessage = words || getErrorMessage(reply)
      else if (!quiet) toast(words)
    } catch (error) {
      if (current !== query) return
      loaded.failed = true
      isMissing(!data.value)
      if (!(error instanceof AbortedError)) console.error(error)
      // Where nothing stands yet, the page says it itself.
      else if (data.value && !quiet) toastNoResponse(error)
    } finally {
      if (current === query) loaded.loading = false
    }
  }

  const answered = async () => {
    while (loaded.loading) await latest
  }
  /** Waits for what is on its way, and asks once more for what was lost or refused. */
  async function waitUntilLoaded() {
    await answered()
    // Guests are sent to the login by the deed itself.
    if (known || loaded.needsLogin) return
    void load(true)
    await answered()
  }
  async function beforeDeed() {
    if (typeof optional === 'function' ? optional() : optional) return
    await waitUntilLoaded()
    // Who has no such record is refused each time, and must not be locked out.
    if (loaded.failed) throw new NoResponseError('what the page shows')
  }

  /** A page that opens is shown in the same moment, and one load is enough for both. */
  let opening: Promise<void> | undefined
  const reload = () => opening ?? load()
  const isMissing = registerRetry(reload)

  function withBlank() {
    known = true
    Object.assign(loaded, { data: fallback, errorMessage: '' })
  }

  /** `refusal`: what the server said when it gave nothing. `guest`: it gives this to people signed in only. */
  const loaded = reactive({
    data,
    loading: true,
    failed: false,
    errorMessage: '',
    needsLogin: false,
    reload,
    waitUntilLoaded,
    continueWithFallback: fallback && withBlank,
  })
  reloadAfterLogin(() => loaded.needsLogin || Boolean(loaded.errorMessage), load)
  onPullDownRefresh(reload)
  onBeforeSubmit(beforeDeed)
  if (options.reloadOnShow) {
    onShow(reload)
    onRefetch(() => load(true))
    reloadAfterSubmit(loaded, () => load(true))
  }
  opening = load()
  queueMicrotask(() => (opening = undefined))
  return loaded
}
