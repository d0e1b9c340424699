import { ref, watch } from 'vue'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { store } from '@/store'

/** Request params for listing the platform's main categories. */
const mainCategoryParams = { type: 0 } as const
/** Request params for listing the subcategories of the main category with the ID `classify_id`. */
type SubcategoryParams = { classify_id: Numeric }

/** Loads the categories that match `listParams`, and returns the name of the one with the ID `categoryId`. */
async function loadCategoryName(
  categoryId: Numeric | undefined,
  listParams: typeof mainCategoryParams | SubcategoryParams,
) {
  // The server returns the categories in `msg`.
  const { code, msg: categories } = await api.user.index_getClassify(listParams)
  if (code !== 1) return undefined
  return arrayOrEmpty(categories).find((category) => String(category.id) === String(categoryId))?.name
}

/** Provides the names of the shop's main category and subcategory: "粮油-大米". Empty until both names have loaded. */
export function useShopIndustry() {
  const industry = ref('')
  async function loadIndustry(mainCategoryId?: Numeric) {
    const subcategoryId = store.merchantInfo.classify_two
    const [mainCategory, subcategory] = await Promise.all([
      loadCategoryName(mainCategoryId, mainCategoryParams),
      mainCategoryId ? loadCategoryName(subcategoryId, { classify_id: mainCategoryId }) : undefined,
    ])
    industry.value = mainCategory ? [mainCategory, subcategory].filter(Boolean).join('-') : ''
  }
  watch(() => store.merchantInfo.classify_one, loadIndustry, { immediate: true })
  return industry
}
