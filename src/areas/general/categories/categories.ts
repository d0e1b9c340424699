import { computed, reactive, ref, shallowRef } from 'vue'
import { api, getErrorMessage, retryOnce } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { pageUrl } from '@/runtime'

/** A category of the platform. The tree has two levels: categories and subcategories. */
export interface Category {
  id?: Numeric
  name?: string
  image?: string
  /** What a tap opens instead of the usual list of shops or products. */
  url?: string
  description?: string
}

/** Returns what a subcategory opens, as a target for `$navTo`. */
export type GetCategoryTarget = (category: Category, subcategory: Category) => string

/** On the page with all apps, a subcategory opens a page of the app, a website, or a list of shops. */
export const getAppCategoryTarget: GetCategoryTarget = (category, { id, url }) => {
  if (url?.startsWith('/')) return url
  if (url) return pageUrl('pages/publicPage/web', { url })
  return pageUrl('pages/merchant/shoplist/shoplist', { oneId: category.id, twoId: id })
}

const necessitiesId = 3027
const epidemicSuppliesId = 3065
const supplyPointsId = 3073

/** In the mall, a subcategory opens its own `url` or a list of products. */
export const getMallCategoryTarget: GetCategoryTarget = (category, { id, url, name }) => {
  if (url) return url
  if (isSameNumber(category.id, necessitiesId)) {
    return pageUrl('pages/merchant/necessities/goodsList', { id, title: name })
  }
  if (isSameNumber(category.id, epidemicSuppliesId) && isSameNumber(id, supplyPointsId)) {
    return pageUrl('pages/userModule/community/businessCommittee/guaranteedList', { id })
  }
  return pageUrl('pages/merchant/commoditylist/commoditylist', { oneid: category.id, twoid: id })
}

/** Loads the category tree, and sends `query` with each request. The old categories stay visible during a reload. */
export function useCategoryTree(query: Record<string, unknown>) {
  const categories = shallowRef<Category[]>([])
  const selectedCategory = shallowRef<Category>()
  const subcategories = reactive(new Map<Category['id'], Category[]>())
  /** Ids of the categories whose subcategories couldn't be loaded. */
  const failedIds = reactive(new Set<Category['id']>())
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  /** Why the server refused to return the categories. Empty if the request succeeded or got no response. */
  const errorMessage = ref('')

  /** Returns undefined if the request gets no response. The reply contains the list in `msg`. */
  const fetchCategories = (params: Record<string, unknown>) =>
    retryOnce(() => api.user.index_getClassify({ ...params, ...query })).catch(() => undefined)

  async function loadSubcategories(categoryId: Category['id']) {
    failedIds.delete(categoryId)
    const reply = await fetchCategories({ classify_id: categoryId })
    if (reply?.code === 1) subcategories.set(categoryId, arrayOrEmpty(reply.msg))
    else failedIds.add(categoryId)
  }

  async function load() {
    const reply = await fetchCategories({ type: 0 })
    errorMessage.value = reply && reply.code !== 1 ? getErrorMessage(reply) : ''
    if (reply?.code !== 1) {
      state.value = categories.value.length ? 'loaded' : 'failed'
      return
    }
    state.value = 'loaded'
    categories.value = arrayOrEmpty(reply.msg)
    const selectedId = selectedCategory.value?.id
    selectedCategory.value = categories.value.find(({ id }) => isSameNumber(id, selectedId)) ?? categories.value[0]
    for (const { id } of categories.value) void loadSubcategories(id)
  }

  function selectCategory(category: Category) {
    selectedCategory.value = category
    void loadSubcategories(category.id)
  }

  return reactive({
    categories,
    selectedCategory,
    /** The subcategories of the selected category. Undefined until they are loaded. */
    subcategories: computed(() => subcategories.get(selectedCategory.value?.id)),
    subcategoriesFailed: computed(() => failedIds.has(selectedCategory.value?.id)),
    state,
    errorMessage,
    load,
    selectCategory,
  })
}
