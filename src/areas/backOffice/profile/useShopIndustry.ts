import { ref, watch } from 'vue'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { store } from '@/store'

/**
 * Loads the name of a platform category. Pass `{ type: 0 }` if it is a main category. For a subcategory, pass the ID of
 * its main category as `classify_id`.
 */
async function loadCategoryName(id: Numeric | undefined, listParams: { type: 0 } | { classify_id?: Numeric }) {
  const { code, msg: categories } = await api.user.index_getClassify(listParams)
  if (code !== 1) return undefined
  return arrayOrEmpty(categories).find((category) => String(category.id) === String(id))?.name
}

/** Provides the shop's main category and subcategory as text: "粮油-大米". The text is empty until both have loaded. */
export function useShopIndustry() {
  const industry = ref('')
  async function loadIndustry(mainCategoryId?: Numeric) {
    const [mainCategory, subcategory] = await Promise.all([
      loadCategoryName(mainCategoryId, { type: 0 }),
      mainCategoryId ? loadCategoryName(store.merchantInfo.classify_two, { classify_id: mainCategoryId }) : undefined,
    ])
    industry.value = mainCategory ? [mainCategory, subcategory].filter(Boolean).join('-') : ''
  }
  watch(() => store.merchantInfo.classify_one, loadIndustry, { immediate: true })
  return industry
}
