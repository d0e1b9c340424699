import { computed, reactive, ref, shallowRef } from 'vue'
import { api, getErrorMessage, retryOnce } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { pageUrl } from '@/runtime'

/** An entry of the platform's two-level tree. Most lead to a list; some have a target of their own. */
export interface Category {
  id?: Numeric
  name?: string
  image?: string
  url?: string
  description?: string
}

/** Where an entry of the second level leads, as a target of `$navTo`. */
export type TargetOf = (first: Category, second: Category) => string

/** Among all apps, only pages of the app open by themselves; everything else is an outside address. */
export const appTarget: TargetOf = (first, { id, url }) => {
  if (url) return url.startsWith('/') ? url : pageUrl('pages/publicPage/web', { url })
  return pageUrl('pages/merchant/shoplist/shoplist', { oneId: first.id, twoId: id })
}

/** In the mall, entries lead to goods; two kinds of them have lists of their own. */
export const mallTarget: TargetOf = (first, { id, url, name }) => {
  if (url) return url
  if (isSameNumber(first.id, 3027)) return pageUrl('pages/merchant/necessities/goodsList', { id, title: name })
  if (isSameNumber(first.id, 3065) && isSameNumber(id, 3073)) {
    return pageUrl('pages/userModule/community/businessCommittee/guaranteedList', { id })
  }
  return pageUrl('pages/merchant/commoditylist/commoditylist', { oneid: first.id, twoid: id })
}

/** Loads the tree. What stands on the screen stays until its new form has come. */
export function useCategories(query: Record<string, unknown>) {
  const first = shallowRef<Category[]>([])
  const chosen = shallowRef<Category>()
  const entries = reactive(new Map<Category['id'], Category[]>())
  const unanswered = reactive(new Set<Category['id']>())
  const state = ref<'loading' | 'there' | 'failed'>('loading')
  /** What the server said when it gave none. */
  const why = ref('')

  // The server carries its lists in `msg`.
  const ask = (params: Record<string, unknown>) =>
    retryOnce(() => api.user.index_getClassify({ ...params, ...query })).catch(() => undefined)
  async function loadEntries(id: Category['id']) {
    unanswered.delete(id)
    const reply = await ask({ classify_id: id })
    if (reply?.code === 1) entries.set(id, arrayOrEmpty(reply.msg))
    else unanswered.add(id)
  }

  async function load() {
    const reply = await ask({ type: 0 })
    why.value = reply && reply.code !== 1 ? getErrorMessage(reply) : ''
    if (reply?.code !== 1) return void (state.value = first.value.length ? 'there' : 'failed')
    const found = arrayOrEmpty(reply.msg)
    state.value = 'there'
    first.value = found
    chosen.value = found.find(({ id }) => isSameNumber(id, chosen.value?.id)) ?? found[0]
    for (const { id } of found) void loadEntries(id)
  }

  function choose(category: Category) {
    chosen.value = category
    void loadEntries(category.id)
  }

  return reactive({
    first,
    chosen,
    entries: computed(() => entries.get(chosen.value?.id)),
    entriesFailed: computed(() => unanswered.has(chosen.value?.id)),
    state,
    why,
    load,
    choose,
  })
}
