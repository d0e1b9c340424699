import { api, withErrorToast, retryOnce } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { store } from '@/store'
import type { Choice } from './choices'

type CategoriesReply = Awaited<ReturnType<typeof api.user.index_getClassify>>

/** Converts a reply to choices. The server returns the list of categories in `msg`. */
const toCategoryChoices = ({ msg }: CategoriesReply) =>
  arrayOrEmpty(msg).map(({ id = '', name = '' }) => ({ text: toText(name), value: id }))

/**
 * Loads the business categories for merchants and products, with their subcategories. Returns false if this fails.
 *
 *     { name: ['classify_one', 'classify_two'], label: '选择行业', kind: 'choice', choices: loadBusinessCategories }
 *
 * Each edition of the app has its own categories. Pass `currentEditionOnly: false` to load those of all editions.
 */
export async function loadBusinessCategories({ currentEditionOnly = true } = {}): Promise<Choice[] | false> {
  const editionParams = currentEditionOnly ? { app_type: store.APPType === 'QT' ? 1 : '' } : {}
  const requestCategories = (params: { type: 0 } | { classify_id: string | number }) =>
    api.user.index_getClassify({ ...params, ...editionParams })

  async function addSubcategories(category: Choice): Promise<Choice> {
    const reply = await retryOnce(
      () => requestCategories({ classify_id: category.value }),
      // A list is valid whatever the reply's `code` is. A string instead of a list can mean that the server is busy.
      ({ msg }) => typeof msg !== 'string',
    )
    const subcategories = toCategoryChoices(reply)
    // For a category without subcategories, the server expects a space as the chosen subcategory.
    return { ...category, children: subcategories.length ? subcategories : [{ text: ' ', value: ' ' }] }
  }

  const reply = await withErrorToast(retryOnce(() => requestCategories({ type: 0 })))
  if (!reply) return false
  return Promise.all(toCategoryChoices(reply).map(addSubcategories))
}
