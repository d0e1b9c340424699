import { api, withErrorToast, retryOnce } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { store } from '@/store'
import type { Choice } from './choices'

type CategoriesReply = Awaited<ReturnType<typeof api.user.index_getClassify>>

/** Converts the server's list of categories to choices. This endpoint returns the list in `msg` instead of `data`. */
const toCategoryChoices = ({ msg }: CategoriesReply) =>
  arrayOrEmpty(msg).map(({ id = '', name = '' }) => ({ text: toText(name), value: id }))

/**
 * Loads the business categories for merchants and products, with their subcategories. Returns false if they can't be
 * loaded.
 *
 *     { name: ['classify_one', 'classify_two'], label: '选择行业', kind: 'choice', choices: loadBusinessCategories }
 *
 * Each edition of the app has its own categories. Pass `currentEditionOnly: false` to load the categories of all
 * editions.
 */
export async function loadBusinessCategories({ currentEditionOnly = true } = {}): Promise<Choice[] | false> {
  const editionParams = currentEditionOnly ? { app_type: store.APPType === 'QT' ? 1 : '' } : {}
  /** Requests the top-level categories (`type: 0`) or the subcategories of a category (`classify_id`). */
  const requestCategories = (params: { type: 0 } | { classify_id: string | number }) =>
    api.user.index_getClassify({ ...params, ...editionParams })

  async function addSubcategories(category: Choice): Promise<Choice> {
    const reply = await retryOnce(
      () => requestCategories({ classify_id: category.value }),
      // Accept a list even if the reply's `code` indicates an error. Retry if `msg` is an error message instead.
      ({ msg }) => typeof msg !== 'string',
    )
    const subcategories = toCategoryChoices(reply)
    // If a category has no subcategories, the server expects a space in place of the subcategory.
    return { ...category, children: subcategories.length ? subcategories : [{ text: ' ', value: ' ' }] }
  }

  const reply = await withErrorToast(retryOnce(() => requestCategories({ type: 0 })))
  if (!reply) return false
  return Promise.all(toCategoryChoices(reply).map(addSubcategories))
}
