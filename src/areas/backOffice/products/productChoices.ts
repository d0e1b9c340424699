import { acceptAnySuccessCode, api, withErrorToast } from '@/api'
import { getOwnShopParams } from '@/actions/user'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Choice } from '@/components/form/choices'
import { push } from '@/runtime'

/** Converts texts to choices. The value of each choice is its position in the list, starting at 1. */
export const toNumberedChoices = (texts: string[]): Choice[] => texts.map((text, index) => ({ text, value: index + 1 }))

/** Loads the categories that the merchant has created for the shop. Returns false if this fails. */
export async function loadShopCategories(): Promise<Choice[] | false> {
  const reply = await withErrorToast(
    acceptAnySuccessCode(api.merchant.ClassifyList({ page: 1, ...(await getOwnShopParams()) })),
  )
  if (!reply) return false
  return arrayOrEmpty(reply.data).map(({ id = '', name }) => ({ text: toText(name), value: id }))
}

/** Button that merchants without categories see. It opens the page for adding them, and the form stays open below. */
export const addCategoryButton = { text: '去分类管理添加', open: () => push('pages/appmerchant/index/index_sort') }

/** Loads the names of all brands. Returns false if this fails. */
export async function loadBrands(): Promise<Choice[] | false> {
  const reply = await withErrorToast(acceptAnySuccessCode(api.user.getBrand({})))
  if (!reply) return false
  const brandNames = arrayOrEmpty(reply.data).map(({ brand_name }) => toText(brand_name))
  return toNumberedChoices(brandNames)
}
