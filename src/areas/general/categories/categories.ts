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
  const subcategories = reactive(new Map<Category['id'], Category[]>())
  /** Ids of the categories whose subcategories failed to load. */
  const failedIds = reactive(new Set<Category['id']>())
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  /** The server's error message. Empty if the request succeeded or got no response. */
  const errorMessage = ref('')

  /** Loads a list of categories, which the reply contains in `msg`. Returns undefined if there is no response. */
  const fetchCategories = (params: { type: number } | { classify_id: Category['id'] }) =>
    retryOnce(() => api.user.index_getClassify({ ...params, ...query })).catch(() => undefined)

  async function loadSubcategories({ id }: Category) {
    failedIds.delete(id)
    const reply = await fetchCategories({ classify_id: id })
    if (reply?.code === 1) subcategories.set(id, arrayOrEmpty(reply.msg))
    else failedIds.add(id)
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
    categories.value.forEach(loadSubcategories)
  }

  /** Loads the subcategories of all failed categories again, because their requests usually fail together. */
  function retryFailedCategories() {
    categories.value.filter(({ id }) => failedIds.has(id)).forEach(loadSubcategories)
  }

  return reactive({
    categories: computed(() =>
      categories.value.map((category) => ({
        ...category,
        /** Undefined until the subcategories have loaded. */
        subcategories: subcategories.get(category.id),
        hasFailed: failedIds.has(category.id),
      })),
    ),
    state,
    errorMessage,
    load,
    loadSubcategories,
    retryFailedCategories,
  })
}
