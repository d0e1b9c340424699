import { getOwnShopParams } from '@/actions/user'
import { acceptAnySuccessCode, api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Choice } from '@/components/form/choices'
import { push } from '@/runtime'

/** Creates choices whose values are 1, 2, 3 and so on. */
export const toNumberedChoices = (labels: string[]): Choice[] =>
  labels.map((label, index) => ({ text: label, value: index + 1 }))

/** Loads the merchant's own product categories as choices for a form field. Returns false if the request fails. */
export async function loadShopCategoryChoices(): Promise<Choice[] | false> {
  const reply = await withErrorToast(
    acceptAnySuccessCode(api.merchant.ClassifyList({ page: 1, ...(await getOwnShopParams()) })),
  )
  if (!reply) return false
  return arrayOrEmpty(reply.data).map(({ id = '', name }) => ({ text: toText(name), value: id }))
}

/** Button for merchants who have no categories yet. It opens the category page on top of the product form. */
export const addCategoryButton = { text: '去分类管理添加', open: () => push('pages/appmerchant/index/index_sort') }

/** Loads all brands as choices for a form field. Returns false if the request fails. */
export async function loadBrandChoices(): Promise<Choice[] | false> {
  const reply = await withErrorToast(acceptAnySuccessCode(api.user.getBrand({})))
  if (!reply) return false
  const brandNames = arrayOrEmpty(reply.data).map(({ brand_name }) => toText(brand_name))
  // Products refer to a brand by its position in this list.
  return toNumberedChoices(brandNames)
}
