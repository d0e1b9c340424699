import { computed, reactive, ref, shallowRef } from 'vue'
import { api, getErrorMessage, retryOnce } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { pageUrl } from '@/runtime'

/** A category or subcategory of the platform. */
export interface Category {
  id?: Numeric
  name?: string
  image?: string
  /** Link to open instead of the usual list of shops or products. */
  url?: string
  description?: string
}

/** Returns the URL that a tap on a subcategory opens. */
export type GetSubcategoryUrl = (category: Category, subcategory: Category) => string

/** Returns the URL of a subcategory's own page or website, or else of the list of its shops. */
export const getShopSubcategoryUrl: GetSubcategoryUrl = (category, { id, url }) => {
  if (url?.startsWith('/')) return url
  if (url) return pageUrl('pages/publicPage/web', { url })
  return pageUrl('pages/merchant/shoplist/shoplist', { oneId: category.id, twoId: id })
}

// Ids of categories and subcategories that have special pages.
const necessitiesId = 3027
const epidemicSuppliesId = 3065
const supplyPointsId = 3073

/** Returns the URL of a subcategory's own page, or else of the list of its products. */
export const getProductSubcategoryUrl: GetSubcategoryUrl = (category, { id, url, name }) => {
  if (url) return url
  if (isSameNumber(category.id, necessitiesId)) {
    return pageUrl('pages/merchant/necessities/goodsList', { id, title: name })
  }
  const isSupplyPoints = isSameNumber(category.id, epidemicSuppliesId) && isSameNumber(id, supplyPointsId)
  if (isSupplyPoints) {
    return pageUrl('pages/userModule/community/businessCommittee/guaranteedList', { id })
  }
  return pageUrl('pages/merchant/commoditylist/commoditylist', { oneid: category.id, twoid: id })
}

/**
 * Manages a category tree. Call `load` to load or reload the tree. The old categories stay visible during a reload. All
 * requests contain the parameters in `query`.
 */
export function useCategoryTree(query: { app_type?: Numeric }) {
  const categories = shallowRef<Category[]>([])
  const selectedCategory = shallowRef<Category>()
  const subcategories = reactive(new Map<Category['id'], Category[]>())
  /** Ids of the categories whose subcategories failed to load. */
  const failedIds = reactive(new Set<Category['id']>())
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  /** The server's error message. Empty if the request succeeded or got no response. */
  const errorMessage = ref('')

  /** Loads a list of categories, which the reply contains in `msg`. Returns undefined if there is no response. */
  const fetchCategories = (params: { type: number } | { classify_id: Category['id'] }) =>
    retryOnce(() => api.user.index_getClassify({ ...params, ...query })).catch(() => undefined)

  async function loadSubcategories(categoryId: Category['id']) {
    failedIds.delete(categoryId)
    const reply = await fetchCategories({ classify_id: categoryId })
    if (reply?.code === 1) subcategories.set(categoryId, arrayOrEmpty(reply.msg))
    else failedIds.add(categoryId)
  }

  async function load() {
    const reply = await fetchCategories({ type: 0 })
    if (reply?.code !== 1) {
      errorMessage.value = reply ? getErrorMessage(reply) : ''
      state.value = categories.value.length ? 'loaded' : 'failed'
      return
    }
    errorMessage.value = ''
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
    /** Subcategories of the selected category. Undefined until they have loaded. */
    subcategories: computed(() => subcategories.get(selectedCategory.value?.id)),
    subcategoriesFailed: computed(() => failedIds.has(selectedCategory.value?.id)),
    state,
    errorMessage,
    load,
    selectCategory,
  })
}
